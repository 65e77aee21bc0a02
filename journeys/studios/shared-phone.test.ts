import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { students } from '../../platform/sample-class/people';
import type { SimulationId } from '../../src/domain/laboratory/content';
import { openSchool } from '../school';
import { answerDialogs, enterTopic, goToStep, openStudio, sampleFiles, studioButton } from './visit';

const school = openSchool();
const [ana, ben] = students.map(({ username }) => username);
const CREATE_STEP = 6;

/** What a pupil makes in each studio: some of it is saved, and something after that is not. */
const WORK: [SimulationId, (page: Page) => Promise<unknown>][] = [
  [
    'capcut',
    async page => {
      await page.setInputFiles('#cc-file-input', await sampleFiles(page));
      await press(page, 'Add picture.png to the timeline', 'Add film.webm to the timeline');
    },
  ],
  ['pixel-art-studio', page => press(page, '+ Frame', 'Save Project', '+ Frame')],
  ['sfx-studio', page => press(page, 'Save Current Sound')],
  [
    'karaoke-studio',
    async page => {
      await page.selectOption('#karaoke-song-select', 'bahaykubo');
      await page.fill('#karaoke-lyrics-input', 'Bahay kubo,\nkahit munti');
      await press(page, 'Save');
      await page.fill('#karaoke-lyrics-input', 'Ang halaman doon');
    },
  ],
  ['chiptune-composer', page => press(page, 'A4, step 2', 'Save', 'C4, step 3')],
  ['visual-novel-maker', page => press(page, '+ New Scene', 'Save Project', '+ New Scene')],
  ['stop-motion', page => press(page, 'Capture Frame', 'Move right', 'Capture Frame')],
];

async function press(page: Page, ...names: string[]): Promise<void> {
  for (const name of names) await studioButton(page, name).click();
}

/** All that the studio shows: its words, its pictures, and what its controls hold. */
const shown = (page: Page) =>
  page.locator('.studio').evaluate((studio: HTMLElement) => ({
    words: studio.innerText,
    pictures: [...studio.querySelectorAll('canvas')].map(canvas => canvas.toDataURL()),
    fields: [...studio.querySelectorAll<HTMLInputElement>('input:not([type=file]), select, textarea')].map(
      ({ value }) => value,
    ),
    pressed: studio.querySelectorAll('[aria-pressed=true]').length,
  }));

const activities = (page: Page) =>
  page
    .locator('.mlab-checklist input, .mlab-upload input')
    .evaluateAll((fields: HTMLInputElement[]) =>
      fields.map(({ type, checked, value }) => (type === 'checkbox' ? checked : value)),
    );

test('two pupils share a phone, and each finds only her own work, saved or not', async () => {
  const page = await (await school.newDevice('phone')).newPage();
  answerDialogs(page);
  const visit = async (simulation: SimulationId, pupil: string) => {
    await enterTopic(page, school.platform, simulation, pupil);
    await openStudio(page);
  };

  const empty = new Map<SimulationId, unknown>();
  const ofAna = new Map<SimulationId, unknown>();
  for (const [simulation, work] of WORK) {
    await visit(simulation, ana);
    empty.set(simulation, await shown(page));
    await work(page);
    ofAna.set(simulation, await shown(page));
  }
  for (const [simulation, work] of WORK) {
    await visit(simulation, ben);
    expect.soft(await shown(page), `${simulation}, as Ben finds it`).toEqual(empty.get(simulation));
    await work(page);
  }
  for (const [simulation] of WORK) {
    await visit(simulation, ana);
    expect.soft(await shown(page), `${simulation}, as Ana finds it`).toEqual(ofAna.get(simulation));
  }
}, 240_000);
