import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { chromium as playwright } from 'playwright-core';

/** The one without a window comes first: it starts in half the time. */
const names = 'chromium-headless-shell chromium chromium-browser google-chrome google-chrome-stable chrome';

function find(): string | undefined {
  const { stdout } = spawnSync(`which ${names}`, { shell: true, encoding: 'utf8' });
  return [...stdout.split('\n'), playwright.executablePath()].find(path => existsSync(path));
}

const apt = `which apt-get && ${process.getuid?.() ? 'sudo ' : ''}apt-get -qq`;
/** Debian's packages, or else the browser that Playwright downloads for any system. */
const installers = [
  `${apt} update && ${apt} install -y chromium-headless-shell`,
  `${apt} install -y chromium`,
  'npx playwright-core install --no-shell chromium',
];

/** The path of this machine’s Chromium, which is installed if there is none. `CHROMIUM` is the path of another. */
export function chromium(): string {
  const found = process.env.CHROMIUM || find();
  if (found) return found;
  console.log('No Chromium on this machine: installing it…');
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  installers.some(command => spawnSync(command, { shell: true, stdio: 'inherit', env }).status === 0);
  const installed = find();
  if (!installed) throw new Error('No Chromium found. Install it, or give its path in the setting CHROMIUM.');
  return installed;
}
