import { existsSync, readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import Database from 'better-sqlite3';
import { useLocalServices } from './local-services';

const root = resolve(import.meta.dirname, '../..');
/** Apart from `dist/`, which a web server may be serving. */
export const localPages = join(root, 'node_modules/.local-pages');
const sources = ['src', 'public', 'build', 'vite.config.ts', 'package.json'].map(name => join(root, name));

function newest(path: string): number {
  const info = statSync(path);
  if (!info.isDirectory()) return info.mtimeMs;
  return Math.max(info.mtimeMs, ...readdirSync(path).map(name => newest(join(path, name))));
}

/** The settings are built into the pages, so pages made with other ones are stale too. */
const SETTINGS = '.build-settings';
const settings = () =>
  JSON.stringify(
    Object.entries(process.env)
      .filter(([name]) => name.startsWith('VITE_'))
      .sort(),
  );

function isStale(): boolean {
  const built = join(localPages, SETTINGS);
  if (!existsSync(built) || readFileSync(built, 'utf8') !== settings()) return true;
  return sources.some(path => existsSync(path) && newest(path) > statSync(built).mtimeMs);
}

/** Several platforms and journeys may build at once; one does while the others wait. The lock dies with its process. */
export async function build(outDir: string, env = process.env, isNeeded = () => true): Promise<void> {
  const lock = new Database(join(root, 'node_modules/.build-lock'), { timeout: 300_000 });
  lock.exec('BEGIN EXCLUSIVE');
  const { env: own } = process;
  try {
    if (!isNeeded()) return;
    console.log('Building the pages…');
    // Journeys start the platform too, and must not leave pages made for tests behind.
    process.env = { ...env, NODE_ENV: 'production' };
    // Vite takes longer to load than the rest of the platform.
    const vite = await import('vite');
    const start = new Date();
    await vite.build({ build: { outDir }, logLevel: 'warn' });
    const built = join(outDir, SETTINGS);
    writeFileSync(built, settings());
    // What was changed meanwhile may be missing, and counts as newer.
    utimesSync(built, start, start);
  } finally {
    process.env = own;
    lock.close();
  }
}

/** Builds the pages anew when they are missing or older than what they are made from. */
export async function buildPages(): Promise<void> {
  useLocalServices();
  if (isStale()) await build(localPages, process.env, isStale);
}
