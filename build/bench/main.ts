/*
 * Runs the named areas, or else every file in the areas folder, and prints a row for each figure.
 * Areas take turns, each with its own platform and browser, so records made by one don't weigh on
 * the next.
 */
import { readdirSync } from 'node:fs';
import { startPlatform } from '../../platform/start.ts';
import { launch } from './browser.ts';
import type { Bench, Figure } from './figure.ts';

// `npm run bench -- classroom` measures one area.
const asked = process.argv.slice(2);
const areas = asked.length
  ? asked
  : readdirSync(new URL('areas', import.meta.url)).map(name => name.replace(/\.ts$/, ''));

/**
 * Rounds to three significant digits: 1234.5 becomes 1230. A missing limit leaves its column
 * blank.
 */
const column = (figure?: number) =>
  (figure === undefined ? '' : String(Number(figure.toPrecision(3)))).padStart(8);

console.log('\nMeasured    Must     Aim');
for (const area of areas) {
  const { measure }: { measure(bench: Bench): Promise<Figure[]> } = await import(`./areas/${area}.ts`);
  const platform = await startPlatform({ test: true, pages: 'built' });
  const browser = await launch();
  try {
    for (const [name, value, must, aim] of await measure({ browser, platform })) {
      console.log(`${[value, must, aim].map(column).join('')}  ${name}`);
    }
  } finally {
    await browser.close();
    await platform.close();
  }
}
