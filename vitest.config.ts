/*
 * Sets up four test projects: rules in Node, screens in a headless Chromium, and two sets of
 * journeys that Node drives. One local platform address is settled first, while the configuration
 * loads, because the proxy of the screens needs it. Group numbers then decide which projects run
 * side by side and which wait.
 */
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { chromium } from './build/chromium.ts';
import { freePort } from './build/free-port.ts';
import { namedBrowsers } from './build/named-browsers.ts';
import { pages } from './build/pages.ts';
import { unreadWorker } from './build/unread-worker.ts';
import { useLocalServices } from './platform/pages/local-services.ts';

useLocalServices();
// A free port is asked for on each start instead of a fixed one. It goes into the environment as
// well, where code that is started from here can read it.
process.env.OVRANA_TEST_PORT = String(await freePort());
const platform = `http://127.0.0.1:${process.env.OVRANA_TEST_PORT}`;

/**
 * Shared by both journey projects, which spread it first and then add their own name, group and
 * files. Tests and hooks get two minutes each, and `expect.poll` retries for up to 15 seconds.
 */
const journey = {
  environment: 'node',
  testTimeout: 120_000,
  hookTimeout: 120_000,
  expect: { poll: { timeout: 15_000 } },
};

/**
 * Groups run from the lowest number up: the rules alone, then the screens together with the lesson
 * day, then the remaining project. Tests in `src/domain` belong to the rules, so the screens leave
 * them out. Both fix the time zone to Manila, which keeps dates independent of the machine.
 */
export default defineConfig({
  test: {
    reporters: ['default', './build/closing-line.ts'],
    projects: [
      {
        test: {
          name: 'rules',
          sequence: { groupOrder: 0 },
          environment: 'node',
          include: ['src/domain/**/*.test.ts', 'platform/**/*.test.ts', 'build/**/*.test.ts'],
          env: { TZ: 'Asia/Manila' },
          testTimeout: 30_000,
        },
      },
      {
        plugins: [pages(), namedBrowsers(), unreadWorker()],
        server: {
          proxy: Object.fromEntries(
            ['/api', '/auth/v1', '/rest/v1', '/v1beta', '/image-service', '/test', '/mailbox'].map(path => [
              path,
              platform,
            ]),
          ),
        },
        optimizeDeps: {
          include: [
            '@e965/xlsx',
            'lit-html',
            'lit-html/directives/*.js',
            '@supabase/supabase-js',
            '@supabase/postgrest-js',
            'axe-core',
            'docx',
            'html2canvas-pro',
            'jspdf',
            'jszip',
            'mammoth',
            'pdfjs-dist/legacy/build/pdf.mjs',
            'pptxgenjs',
          ],
        },
        test: {
          name: 'screens',
          sequence: { groupOrder: 1 },
          globalSetup: './build/test-platform.ts',
          setupFiles: './src/testing/empty-device.ts',
          include: ['src/**/*.test.ts'],
          exclude: ['src/domain/**'],
          // A file with a dozen class lists starts a worker for each: on a machine at its limits, 30 s were too few.
          testTimeout: 60_000,
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: { executablePath: chromium() },
              contextOptions: { timezoneId: 'Asia/Manila', locale: 'en-PH' },
            }),
            instances: [{ browser: 'chromium', viewport: { width: 360, height: 740 } }],
          },
        },
      },
      {
        // The one that `npm test` takes. It runs beside the screens, and ends before them.
        test: {
          ...journey,
          name: 'lesson-day',
          sequence: { groupOrder: 1 },
          include: ['journeys/lesson-day/*.test.ts'],
        },
      },
      {
        test: {
          ...journey,
          name: 'journeys',
          sequence: { groupOrder: 2 },
          // Each has a browser and a platform of its own, which keep two cores busy.
          maxWorkers: '50%',
          maxConcurrency: 3,
          include: ['journeys/**/*.test.ts'],
        },
      },
    ],
  },
});
