import { readFile } from 'node:fs/promises';
import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Page,
} from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect } from 'vitest';
import { chromium as installed } from '../build/chromium';
import { type Platform, type PlatformOptions, startPlatform } from '../platform/start';
import type { Row } from '../src/domain/basics/wire';
import { watchForProblems } from './problems';

const SCREENS = { phone: { width: 360, height: 740 }, computer: { width: 1280, height: 800 } };

/** The running platform, and the devices that people come to it with. */
export interface School {
  platform: Platform;
  browser: Browser;
  /** A device of its own, which shares nothing with any other. */
  newDevice(kind: keyof typeof SCREENS, settings?: BrowserContextOptions): Promise<BrowserContext>;
  /** A page of ours, opened on a new device. */
  open(path: string, kind?: keyof typeof SCREENS, settings?: BrowserContextOptions): Promise<Page>;
  /** Asks the platform's REST API directly. */
  api(method: string, path: string, body?: object): Promise<Row>;
  /** Makes the next matching requests go wrong; the fields are those of `platform/faults.ts`. */
  planFault(fault: { path: string; [field: string]: unknown }): Promise<void>;
  /** Policy violations and uncaught errors since the last test. Any of them fails the test. */
  problems: string[];
}

/**
 * A script presses what has come under the pointer sooner than any person, and that would count as the second click of a
 * double one. Unlike that, it moves the mouse before; typing ends a double click, too.
 */
function pressAsPeople(): void {
  addEventListener('mousemove', () => document.dispatchEvent(new InputEvent('beforeinput')), true);
}

async function tellWhatIsShown(browser: Browser): Promise<void> {
  for (const page of browser.contexts().flatMap(device => device.pages())) {
    const text = await page.innerText('body', { timeout: 1000 }).catch(() => 'nothing');
    console.log(`${page.url()} shows: ${text.replace(/\s+/g, ' ').slice(0, 600)}`);
  }
}

/** Opens a school for the tests of one file. When one fails, it tells what was on every screen. */
export function openSchool(options: PlatformOptions = {}): School {
  const school = {
    problems: [] as string[],
    async newDevice(kind, settings) {
      const viewport = SCREENS[kind];
      const device = await school.browser.newContext({
        viewport,
        locale: 'en-PH',
        timezoneId: 'Asia/Manila',
        // Playwright's routes and its offline switch may miss what a service worker fetches.
        serviceWorkers: 'block',
        ...settings,
      });
      await device.addInitScript(pressAsPeople);
      watchForProblems(device, school.problems);
      return device;
    },
    async open(path, kind = 'computer', settings) {
      const page = await (await school.newDevice(kind, settings)).newPage();
      await page.goto(`${school.platform.url}/${path}`);
      return page;
    },
    async api(method, path, body) {
      return (
        await fetch(`${school.platform.url}/api/${path}`, { method, body: JSON.stringify(body) })
      ).json();
    },
    async planFault(fault) {
      await fetch(`${school.platform.url}/test/fault`, { method: 'POST', body: JSON.stringify(fault) });
    },
  } as School;

  beforeAll(async () => {
    school.platform = await startPlatform({ test: true, pages: 'built', ...options });
    // Nobody here depends on what is outside.
    const args = ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost'];
    school.browser = await chromium.launch({ executablePath: installed(), args });
  });

  let shared: BrowserContext[] = [];
  beforeEach(() => {
    shared = school.browser.contexts();
  });

  afterEach(async ({ task }) => {
    if (task.result?.state === 'fail') await tellWhatIsShown(school.browser);
    // Open pages go on asking and drawing, at the cost of the tests that follow.
    const own = school.browser.contexts().filter(device => !shared.includes(device));
    if (!task.concurrent) await Promise.all(own.map(device => device.close()));
    expect(school.problems.splice(0), 'policy violations and uncaught errors').toEqual([]);
  });

  afterAll(async () => {
    await school.browser?.close();
    await school.platform?.close();
  });

  return school;
}

/** Agrees to whatever the page asks. The list fills with what it says. */
export function agree(page: Page): string[] {
  const said: string[] = [];
  page.on('dialog', dialog => {
    said.push(dialog.message());
    // A test may end, and close its page, in the moment in which a box opens.
    dialog.accept().catch(() => {});
  });
  return said;
}

/** The file that pressing this button saves. */
export async function downloadBy(page: Page, button: string): Promise<{ name: string; bytes: Buffer }> {
  const [file] = await Promise.all([
    page.waitForEvent('download', { timeout: 90_000 }),
    page.getByRole('button', { name: button, exact: true }).first().click(),
  ]);
  return { name: file.suggestedFilename(), bytes: await readFile(await file.path()) };
}
