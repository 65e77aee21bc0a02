import { existsSync, readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import Database from 'better-sqlite3';
import { useLocalServices } from './local-services';

const root = resolve(import.meta.dirname, '../..');
/** Apart from `dist/`, which a web server may be serving. */
export const localPages = join(root, 'node_modules/.local-pages');
const index = join(localPages, 'index.html');
const sources = ['src', 'public', 'build', 'vite.config.ts', 'package.json'].map(name => join(root, name));

function newest(path: string): number {
  const info = statSync(path);
  if (!info.isDirectory()) return info.mtimeMs;
  return Math.max(info.mtimeMs, ...readdirSync(path).map(name => newest(join(path, name))));
}

/** The settings are built into the pages, so pages made with other ones are stale too. */
const settingsFile = join(root, 'node_modules/.build-settings');
const settings = () =>
  JSON.stringify(
    Object.entries(process.env)
      .filter(([name]) => name.startsWith('VITE_'))
      .sort(),
  );

function isStale(): boolean {
  if (!existsSync(index) || !existsSync(settingsFile) || readFileSync(settingsFile, 'utf8') !== settings())
    return true;
  return sources.some(path => existsSync(path) && newest(path) > statSync(index).mtimeMs);
}

/** Builds the pages anew when they are missing or older than what they are made from. */
export async function buildPages(): Promise<void> {
  useLocalServices();
  if (!isStale()) return;
  // Several platforms may start at once; one builds while the others wait. The lock dies with its process.
  const lock = new Database(join(root, 'node_modules/.build-lock'), { timeout: 300_000 });
  lock.exec('BEGIN EXCLUSIVE');
  // Journeys start the platform too, and must not leave pages made for tests behind.
  const { NODE_ENV } = process.env;
  process.env.NODE_ENV = 'production';
  try {
    if (!isStale()) return;
    console.log('Building the pages…');
    // Vite takes longer to load than the rest of the platform.
    const { build } = await import('vite');
    const { default: config } = await import('../../vite.config');
    const start = new Date();
    const output = { ...config.build, outDir: localPages };
    await build({ ...config, build: output, configFile: false, logLevel: 'warn' });
    // What was changed meanwhile may be missing, and counts as newer.
    utimesSync(index, start, start);
    writeFileSync(settingsFile, settings());
  } finally {
    if (NODE_ENV) process.env.NODE_ENV = NODE_ENV;
    else delete process.env.NODE_ENV;
    lock.close();
  }
}
