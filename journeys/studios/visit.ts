import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import type { Platform } from '../../platform/start';
import type { SimulationId } from '../../src/domain/laboratory/content';
import type { TopicId } from '../../src/domain/laboratory/topic';

/** What these helpers use of `MAPEH_LAB`. */
declare const MAPEH_LAB: { goToStep(index: number): void; backToTopics(): void };

export const SIMULATE_STEP = 4;

const TOPICS: Record<SimulationId, TopicId> = {
  capcut: 'av-capcut',
  'news-studio': 'av-news-broadcasting',
  'podcast-studio': 'av-podcast',
  'stop-motion': 'av-stop-motion',
  'live-stream': 'av-live-streaming',
  'color-grading': 'av-color-grading',
  'karaoke-studio': 'music-karaoke',
  'chiptune-composer': 'dim-chiptune',
  'sfx-studio': 'dim-sfx-studio',
  'pixel-art-studio': 'dim-pixel-art',
  'visual-novel-maker': 'dim-visual-novel',
};

export const SIMULATIONS = Object.keys(TOPICS) as SimulationId[];

/** The sample teacher's code for a topic, made if there is none yet. */
async function labCodeFor({ url }: Platform, topic_id: TopicId): Promise<string> {
  const address = `${url}/api/lab-codes`;
  const { codes } = await (await fetch(`${address}?teacher_id=1`)).json();
  const existing = codes.find((code: { topic_id: string }) => code.topic_id === topic_id);
  const body = JSON.stringify({ teacher_id: 1, topic_id, active: true });
  const reply = await fetch(existing ? `${address}?id=${existing.id}` : address, {
    method: existing ? 'PUT' : 'POST',
    body,
  });
  return (existing ?? (await reply.json())).code;
}

/** Admits a student to a studio's topic. A page that is in another topic leaves it without a reload. */
export async function enterTopic(
  page: Page,
  platform: Platform,
  simulation: SimulationId,
  username = platform.signIns!.student.username,
): Promise<void> {
  if (page.url().startsWith(platform.url)) await page.evaluate(() => MAPEH_LAB.backToTopics());
  else {
    await page.goto(`${platform.url}/student-portal`);
    await page.click('#tab-portal-mapeh');
  }
  await page.fill('#mlab-access-code', await labCodeFor(platform, TOPICS[simulation]));
  await page.fill('#mlab-access-lrn', username);
  await page.press('#mlab-access-lrn', 'Enter');
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.locator('.mlab-step').waitFor();
}

export const goToStep = (page: Page, index: number): Promise<void> =>
  page.evaluate(index => MAPEH_LAB.goToStep(index), index);

export async function openStudio(page: Page): Promise<void> {
  await goToStep(page, SIMULATE_STEP);
  await page.locator('.studio').waitFor();
}

interface Upload {
  name: string;
  mimeType: string;
  buffer: Buffer;
}

/** A red picture and a green film of four seconds. The film is a fixture: one recorded here would vary with the load. */
export async function sampleFiles(page: Page): Promise<Upload[]> {
  const picture = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 360 });
    const ctx = canvas.getContext('2d')!;
    ctx.fillStyle = '#f00';
    ctx.fillRect(0, 0, 640, 360);
    return canvas.toDataURL().split(',')[1];
  });
  const film = await readFile(new URL('green-film.webm', import.meta.url));
  return [
    { name: 'picture.png', mimeType: 'image/png', buffer: Buffer.from(picture, 'base64') },
    { name: 'film.webm', mimeType: 'video/webm', buffer: film },
  ];
}

/** Answers the page's questions from a list that the caller fills, and collects what it says. */
export function answerDialogs(page: Page): { answers: string[]; said: string[] } {
  const dialogs = { answers: [] as string[], said: [] as string[] };
  page.on('dialog', dialog => {
    if (dialog.type() === 'prompt') return dialog.accept(dialogs.answers.shift());
    dialogs.said.push(dialog.message());
    return dialog.accept();
  });
  return dialogs;
}

export const studioButton = (page: Page, name: string) =>
  page.locator('.studio').getByRole('button', { name, exact: true }).first();
