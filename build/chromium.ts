import { execFileSync, execSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The one without a window comes first: it starts in half the time. */
const names = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
];

function find(): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const candidates = [
    process.env.CHROMIUM,
    ...folders.flatMap(folder => names.map(name => join(folder, name))),
  ];
  return candidates.find(file => {
    try {
      if (file) accessSync(file, constants.X_OK);
      return Boolean(file);
    } catch {
      return false;
    }
  });
}

/** The Chromium of this machine; where there is none, Debian's is installed. `CHROMIUM` names another one. */
export function chromium(): string {
  const found = find();
  if (found) return found;
  console.log('No Chromium on this machine: installing it…');
  try {
    const root = process.getuid?.() === 0 ? '' : 'sudo ';
    const install = `${root}apt-get install -y -qq`;
    execSync(`${root}apt-get update -qq && { ${install} chromium-headless-shell || ${install} chromium; }`, {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    });
  } catch {
    execFileSync('npx', ['playwright', 'install', 'chromium'], { stdio: 'inherit' });
  }
  const installed = find();
  if (!installed) throw new Error('No Chromium found. Install it, or name one in the setting CHROMIUM.');
  return installed;
}
