import type { Page } from 'playwright-core';
import type { SimulationId } from '../../src/domain/laboratory/content';

/** What these helpers use of `MAPEH_LAB`. */
declare const MAPEH_LAB: {
  goToStep(index: number): void;
  _state: { currentTopic: { steps: { simulate: { simulation: string } } } };
};

export const SIMULATE_STEP = 4;

export async function enterLaboratory(
  page: Page,
  url: string,
  code: string,
  username: string,
): Promise<void> {
  await page.goto(`${url}/student-portal`);
  await page.click('#tab-portal-mapeh');
  await page.fill('#mlab-access-code', code);
  await page.fill('#mlab-access-lrn', username);
  await page.press('#mlab-access-lrn', 'Enter');
  await page.locator('.mlab-step').waitFor();
}

export const goToStep = (page: Page, index: number): Promise<void> =>
  page.evaluate(index => MAPEH_LAB.goToStep(index), index);

/** Puts a studio on the simulate step of the open topic, so that one lab code serves for all eleven. */
export async function openStudio(page: Page, simulation: SimulationId): Promise<void> {
  await page.evaluate(simulation => {
    MAPEH_LAB._state.currentTopic.steps.simulate.simulation = simulation;
  }, simulation);
  await goToStep(page, SIMULATE_STEP);
  await page.locator('.studio').waitFor();
}

interface Upload {
  name: string;
  mimeType: string;
  buffer: Buffer;
}

/** A red picture and a green film of about two seconds, made by the browser itself. */
export async function sampleFiles(page: Page): Promise<Upload[]> {
  const files = await page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 360 });
    const ctx = canvas.getContext('2d')!;
    ctx.fillStyle = '#f00';
    ctx.fillRect(0, 0, 640, 360);
    const picture = await new Promise<Blob | null>(done => canvas.toBlob(done));

    ctx.fillStyle = '#0c0';
    ctx.fillRect(0, 0, 640, 360);
    const recorder = new MediaRecorder(canvas.captureStream(30), { mimeType: 'video/webm;codecs=vp8' });
    const film = new Promise<Blob>(done =>
      recorder.addEventListener('dataavailable', ({ data }) => done(data)),
    );
    recorder.start();
    for (let frame = 0; frame < 60; frame++) {
      ctx.fillStyle = '#0c0';
      ctx.fillRect(0, 0, 640, 360);
      ctx.fillStyle = '#fff';
      ctx.fillRect(frame * 10, 20, 40, 40);
      await new Promise(done => setTimeout(done, 33));
    }
    recorder.stop();
    return Promise.all(
      [picture!, await film].map(async file => [...new Uint8Array(await file.arrayBuffer())]),
    );
  });
  return [
    { name: 'picture.png', mimeType: 'image/png', buffer: Buffer.from(files[0]) },
    { name: 'film.webm', mimeType: 'video/webm', buffer: Buffer.from(files[1]) },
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
