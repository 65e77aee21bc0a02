import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { chromium } from './build/chromium';
import { pages } from './build/pages';

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'rules',
          environment: 'node',
          include: ['src/domain/**/*.test.ts', 'platform/**/*.test.ts', 'build/**/*.test.ts'],
          env: { TZ: 'Asia/Manila' },
        },
      },
      {
        plugins: [pages()],
        optimizeDeps: { include: ['lit-html', 'lit-html/directives/*.js', '@supabase/supabase-js'] },
        test: {
          name: 'screens',
          include: ['src/**/*.test.ts'],
          exclude: ['src/domain/**'],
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
        test: {
          name: 'journeys',
          environment: 'node',
          include: ['journeys/**/*.test.ts'],
          testTimeout: 120_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
});
