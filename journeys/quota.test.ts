/*
 * Drives three AI tools in a browser through a used-up quota and checks what each way out of the
 * dialog sends to the server. `TOOLS` holds what differs between them: address, endpoint, engine
 * names, and how to fill in and send the form. One test body runs twice for each tool, with a
 * browser storage that works and with one that throws. The planned refusals are counted, so the
 * number and order of the requests matter.
 */
import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { openSchool } from './school';
import { ask } from './teacher';

const school = openSchool();

const press = (page: Page, name: string) => page.getByRole('button', { name }).click();

const TOOLS = [
  {
    name: 'the assistant',
    address: 'lesson-exemplar',
    endpoint: 'ai-assistant-chat',
    engines: { workers: 'workers', gemini: 'google-custom' },
    prepare: (page: Page) => press(page, 'Open Ovrana Online AI Assistant'),
    send: (page: Page) => ask(page, 'Hello'),
  },
  {
    name: 'the lesson exemplar',
    address: 'lesson-exemplar',
    endpoint: 'lesson-exemplar-generate',
    engines: { workers: 'workers-ai', gemini: 'gemini' },
    async prepare(page: Page) {
      await page.getByLabel('Grade Level').selectOption('Grade 8');
      await page.getByLabel('Content / Topic').fill('Volcanoes');
    },
    send: (page: Page) => press(page, 'Generate Lesson Exemplar'),
  },
  {
    name: 'the presentation generator',
    address: 'ppt-generator',
    endpoint: 'ppt-generate',
    engines: { workers: 'workers', gemini: 'google-user' },
    async prepare(page: Page) {
      await page.getByLabel('Direct Lesson Text').fill('Volcanoes form where plates meet.');
      await page.getByLabel('Choose Lesson Session').selectOption('Session 1');
    },
    send: (page: Page) => press(page, 'Generate Presentation'),
  },
];

describe.each(TOOLS)('when the quota is used up, $name', ({ address, endpoint, engines, prepare, send }) => {
  test.each(['keeps', 'refuses'])(
    'retries by each of the three ways, where the storage %s keys',
    async storage => {
      const device = await school.newDevice('computer');
      const page = await device.newPage();
      await page.goto(`${school.platform.url}/${address}`, { waitUntil: 'networkidle' });
      if (storage === 'refuses') {
        // Playwright calls a function that an evaluated string results in, so the closing `null`
        // keeps it from calling the new `setItem`. This has to follow the `goto`, since a new
        // document would bring the real method back.
        await page.evaluate("Storage.prototype.setItem = () => { throw new Error('Full'); }; null");
      }
      await prepare(page);
      const path = `/api/${endpoint}`;
      // Four refusals cover the first request and the retries with Gemini, Groq and Workers AI.
      // The fifth request, with the key `AIza-last`, gets through.
      await school.planFault({
        method: 'POST',
        path,
        times: 4,
        status: 429,
        json: { error: 'Quota exceeded' },
      });
      await send(page);

      const dialog = page.locator('#gemini-quota-exceeded-modal.active');
      const retryAfter = async (choose: () => Promise<void>) => {
        await dialog.waitFor();
        // Listens before it chooses, or a quick request could go by unheard.
        const [request] = await Promise.all([page.waitForRequest(`**${path}`), choose()]);
        return request.postDataJSON();
      };
      const saveKey = (service: string, key: string) => async () => {
        // The spaces must be gone from what is sent: ` AIza-new ` is expected as `AIza-new`.
        await dialog.getByLabel(`${service} API key`).fill(` ${key} `);
        await page.keyboard.press('Enter');
      };
      const gemini = { provider: engines.gemini, apiKey: 'AIza-new' };
      expect(await retryAfter(saveKey('Gemini', 'AIza-new'))).toMatchObject(gemini);
      expect(await retryAfter(saveKey('Groq', 'gsk_new'))).toMatchObject({
        provider: 'groq',
        groqApiKey: 'gsk_new',
      });
      expect(await retryAfter(() => press(page, 'Switch to Workers AI'))).toMatchObject({
        provider: engines.workers,
      });
      // Awaited from before the last retry on. `reply.ok()` passes over any 429 that is still
      // arriving.
      const answered = page.waitForResponse(reply => reply.url().endsWith(path) && reply.ok());
      expect(await retryAfter(saveKey('Gemini', 'AIza-last'))).toMatchObject({
        ...gemini,
        apiKey: 'AIza-last',
      });
      await answered;
      await device.close();
    },
    60_000,
  );
});
