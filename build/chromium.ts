import { execFileSync, execSync, spawnSync } from 'node:child_process';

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
  const { stdout } = spawnSync('which', [process.env.CHROMIUM ?? '', ...names], { encoding: 'utf8' });
  return stdout?.split('\n')[0] || undefined;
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
