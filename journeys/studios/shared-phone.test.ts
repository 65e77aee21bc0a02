/*
 * Checks that laboratory work kept in one browser stays with the pupil who made it, whoever else
 * uses that browser. WORK makes something in seven studios, and shownInStudio and shownInPractice
 * turn the screen into plain values, so one visit can be compared with a later one. The first test
 * depends on its order: Ana's empty studios, her work, Ben's visits, then Ana's again. The others
 * set a teacher's preview beside a pupil's admission, and log out of a lesson while the laboratory
 * is open.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { students } from '../../platform/sample-class/people';
import type { SimulationId } from '../../src/domain/laboratory/content';
import { openSchool } from '../school';
import { enterLesson } from '../student';
import { choose, signIn } from '../teacher';
import {
  answerDialogs,
  enterTopic,
  goToStep,
  openStudio,
  SIMULATE_STEP,
  sampleFiles,
  studioButton,
} from './visit';

const school = openSchool();
const [ana, ben] = students.map(({ username }) => username);
const PRACTICE_STEP = SIMULATE_STEP + 1;

/**
 * The presses run one after another, and their order is the point: "+ Frame", "Save Project", "+
 * Frame" leaves one added frame saved and one not.
 */
async function press(page: Page, ...names: string[]): Promise<void> {
  for (const name of names) await studioButton(page, name).click();
}

/** What a pupil makes in each studio. Where there is a Save, something follows it that is not saved. */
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
      // Two lines are saved and then replaced by one that is not. Ana must find that last line
      // when she returns, so her unsaved work has to be kept too.
      await page.selectOption('#karaoke-song-select', 'bahaykubo');
      await page.fill('#karaoke-lyrics-input', 'Bahay kubo,\nkahit munti');
      await press(page, 'Save');
      await page.fill('#karaoke-lyrics-input', 'Ang halaman doon');
    },
  ],
  ['chiptune-composer', page => press(page, 'A4, step 2', 'Save', 'C4, step 3')],
  [
    'visual-novel-maker',
    page => press(page, '+ New Scene', 'Save Project', '+ New Scene', '1. The Lost Wallet'),
  ],
  ['stop-motion', page => press(page, 'Capture Frame', 'Move right', 'Capture Frame')],
];

/** All that the studio shows: its words, its pictures, and what its controls hold. */
const shownInStudio = (page: Page) =>
  page.locator('.studio').evaluate((studio: HTMLElement) => ({
    words: studio.innerText,
    pictures: [...studio.querySelectorAll('canvas')].map(canvas => canvas.toDataURL()),
    fields: [...studio.querySelectorAll<HTMLInputElement>('input:not([type=file]), select, textarea')].map(
      ({ value }) => value,
    ),
    pressed: [...studio.querySelectorAll('[aria-pressed=true]')].map(({ ariaLabel }) => ariaLabel),
  }));

/** The boxes of the self-check and the link, which stand on the step after the studio's. */
async function shownInPractice(page: Page) {
  await goToStep(page, PRACTICE_STEP);
  const fields = page.locator('.mlab-checklist input, .mlab-upload input');
  // evaluateAll does not wait and would give an empty list on a step still being drawn. The link's
  // box is the last field, so once it is there the ticks are too.
  await fields.last().waitFor();
  return fields.evaluateAll((fields: HTMLInputElement[]) =>
    fields.map(({ type, checked, value }) => (type === 'checkbox' ? checked : value)),
  );
}

/**
 * Expects the page to stand on the practice step already, where shownInPractice leaves it. Waiting
 * for "Link saved." keeps a following visit from overtaking the save.
 */
async function practise(page: Page, link: string): Promise<void> {
  await page.locator('.mlab-checklist input').first().check();
  await page.locator('.mlab-upload input').fill(link);
  await page.getByRole('button', { name: 'Save Link' }).click();
  await page.getByText('Link saved.').waitFor();
}

async function enter(page: Page, pupil: string, simulation: SimulationId): Promise<void> {
  await enterTopic(page, school.platform, simulation, pupil);
  await openStudio(page);
}

/**
 * Reads the first origin alone, which is enough while the device visits just the platform. It
 * throws if nothing is stored yet, so it is called after work has been done.
 */
const storedTexts = async (device: BrowserContext) => {
  const [{ localStorage }] = (await device.storageState()).origins;
  return new Map(localStorage.map(({ name, value }) => [name, value]));
};

test('two pupils share a phone, and each finds only what she has made, saved or not', async () => {
  const device = await school.newDevice('phone');
  // The page is replaced later while the device stays, since local storage belongs to the device.
  let page = await device.newPage();
  answerDialogs(page);

  const empty = new Map<SimulationId, unknown>();
  const ofAna = new Map<SimulationId, unknown>();
  for (const [simulation, work] of WORK) {
    await enter(page, ana, simulation);
    // Taken before Ana does anything; this is what Ben must find in the same studio.
    empty.set(simulation, await shownInStudio(page));
    await work(page);
    ofAna.set(simulation, await shownInStudio(page));
  }
  await enter(page, ana, 'karaoke-studio');
  const unticked = await shownInPractice(page);
  await practise(page, 'https://example.com/ana');
  const practiceOfAna = await shownInPractice(page);
  // Taken after all of Ana's work and before Ben's first visit, so a later difference in her
  // entries comes from what follows.
  const stored = await storedTexts(device);

  for (const [simulation, work] of WORK) {
    await enter(page, ben, simulation);
    // A soft expectation lets the loop go on, so one run names all the studios that fail. It has
    // to come before Ben's own work.
    expect.soft(await shownInStudio(page), `${simulation}, as Ben finds it`).toEqual(empty.get(simulation));
    await work(page);
  }
  await enter(page, ben, 'karaoke-studio');
  expect(await shownInPractice(page)).toEqual(unticked);
  await practise(page, 'https://example.com/ben');

  for (const [simulation] of WORK) {
    await enter(page, ana, simulation);
    expect.soft(await shownInStudio(page), `${simulation}, as Ana finds it`).toEqual(ofAna.get(simulation));
  }
  const now = await storedTexts(device);
  // Goes through Ana's keys, so entries added for Ben do not matter, while one of hers that was
  // changed or removed fails. Keys with other beginnings may change.
  for (const [key, text] of stored) if (/^(mlab|capcut)/.test(key)) expect(now.get(key), key).toBe(text);

  // The next day.
  await page.getByRole('button', { name: 'Exit Laboratory' }).click();
  await page.close();
  page = await device.newPage();
  // Dialog handlers belong to a page, so the new one needs its own, and its list of what was said
  // starts afresh.
  const { said } = answerDialogs(page);
  await enter(page, ana, 'capcut');
  expect(await page.locator('.cc-media-item').count()).toBe(2);
  expect(await page.locator('.cc-clip').count()).toBe(2);
  await enter(page, ana, 'pixel-art-studio');
  const frames = page.locator('#px-frame-list button');
  // Two presses of "+ Frame" make three frames out of the first, but the save came between them.
  // So three are found on return, and loading the project goes back to two.
  expect(await frames.count()).toBe(3);
  await press(page, 'Load Project');
  expect([said, await frames.count()]).toEqual([
    ['What you made here is not saved, and will be lost. Go on?', 'Pixel art project loaded!'],
    2,
  ]);
  await enter(page, ana, 'karaoke-studio');
  expect(await shownInPractice(page)).toEqual(practiceOfAna);
}, 240_000);

test("a teacher's preview beside a pupil's admission shows and changes nothing of hers", async () => {
  const { url, signIns } = school.platform;
  const device = await school.newDevice('computer');
  // Two pages of one device share cookies and local storage, so the teacher signs in right beside
  // Ana's admission.
  const [pupil, teacher] = [await device.newPage(), await device.newPage()];
  for (const page of [pupil, teacher]) answerDialogs(page);
  const [picture, film] = await sampleFiles(pupil);
  const media = (page: Page) => page.locator('.cc-media-item b').allInnerTexts();
  const clips = (page: Page) => page.locator('.cc-clip').allInnerTexts();

  await enter(pupil, ana, 'capcut');
  await pupil.setInputFiles('#cc-file-input', picture);
  await press(pupil, 'Add picture.png to the timeline');
  const ofAna = await clips(pupil);
  await goToStep(pupil, PRACTICE_STEP);
  await practise(pupil, 'https://example.com/ana');
  const practiceOfAna = await shownInPractice(pupil);

  await teacher.goto(`${url}/teacher-dashboard`);
  await signIn(teacher, signIns!.teacher.email, signIns!.teacher.password!);
  await choose(teacher, 'Laboratory');
  const card = teacher.getByRole('form', { name: 'Video Editing using CapCut' });
  await card.getByRole('button', { name: 'Open' }).click();
  await openStudio(teacher);
  expect([await media(teacher), await clips(teacher)]).toEqual([[], []]);
  // Ana used the picture and the teacher uses the film, so a mix-up would show by name in either
  // list.
  await teacher.setInputFiles('#cc-file-input', film);
  await press(teacher, 'Add film.webm to the timeline');
  expect(await shownInPractice(teacher)).not.toContain('https://example.com/ana');
  await teacher.getByRole('button', { name: 'Logout' }).click();
  // Logging out leads to the start page; going elsewhere sooner could cut it short.
  await teacher.waitForURL(`${url}/`);

  await teacher.goto(`${url}/student-portal`);
  await teacher.click('#tab-portal-mapeh');
  // The teacher's page now takes up Ana's admission, still held by the browser. Both pages must
  // therefore show the picture and her clips, and nothing of the film.
  await teacher.getByRole('button', { name: 'Continue' }).click();
  await teacher.locator('.mlab-step').waitFor();
  for (const page of [pupil, teacher]) {
    await openStudio(page);
    expect([await media(page), await clips(page)]).toEqual([['picture.png'], ofAna]);
    expect(await shownInPractice(page)).toEqual(practiceOfAna);
  }
});

// The text completes the test's title and also decides, further down, whether the portal is loaded
// anew before the lesson is entered.
test.each(['', ' after a reload'])(
  'whoever logs out of a lesson%s has left the laboratory too',
  async way => {
    const page = await (await school.newDevice('phone')).newPage();
    await enterTopic(page, school.platform, 'pixel-art-studio', ana);
    await page.click('#tab-portal-lesson');
    if (way) await page.goto(`${school.platform.url}/student-portal`);
    await enterLesson(page, school.platform.signIns!.student.code, ana);
    await page.getByRole('button', { name: 'Logout' }).click();
    // The first Logout opens a dialog with a button of the same name, so the second is looked for
    // inside it.
    await page.locator('#student-logout-modal').getByRole('button', { name: 'Logout' }).click();
    await page.getByLabel('Lesson code').waitFor();
    await page.click('#tab-portal-mapeh');
    // Being asked for the code again shows that the admission from before is gone.
    await page.getByLabel('Lab Code').waitFor();
  },
);
