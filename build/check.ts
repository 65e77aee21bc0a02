import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { TOOL_CARDS } from '../src/domain/tool-cards.ts';
import { assembledFile, PAGES } from './pages.ts';
import { publishedNames } from './published-names.ts';
import { sourceProblems } from './source-rules.ts';

const read = (file: string) => readFileSync(`src/${file}`, 'utf8');

const files = readdirSync('src', { recursive: true })
  .map(name => posix.join(...String(name).split(/[\\/]/)))
  .filter(file => /\.(ts|html)$/.test(file) && !/(\.test|\.d|(^|\/)testing)\.ts$|^testing\//.test(file));
const scripts = files.filter(file => file.endsWith('.ts'));

const published = publishedNames(
  scripts.filter(file => read(file).includes('publish(')).map(file => `src/${file}`),
);
published.add('print'); // the browser's own

/** Where each name stands that a control calls. Those that a part is given stand only in the whole page. */
const called = new Map<string, string>();
const note = (file: string, markup: string) => {
  for (const [, name] of markup.matchAll(/data-action="(\w+)"/g))
    if (!called.has(name)) called.set(name, file);
};
for (const file of files) note(file, read(file));
const wrongMarkup: string[] = [];
for (const page of PAGES) {
  const file = `pages/${page}.html`;
  const markup = assembledFile(file, page);
  note(file, markup);
  // The service worker keeps a page by this name.
  if (!markup.includes(`data-page="${page}"`)) wrongMarkup.push(`${file}: its data-page is not "${page}"`);
  // A build leaves out a style or script that isn't there, and succeeds.
  for (const [, name] of markup.matchAll(/(?:href|src)="(\.[^"]+\.(?:css|ts))"/g))
    if (!existsSync(`src/pages/${name}`)) wrongMarkup.push(`${file}: there is no file "${name}"`);
}
// Fails where a tool's command names an icon that doesn't exist.
assembledFile('shell/palette/palette.html', 'index');

const tools = PAGES.filter(page => /\/(page-bar|tool-page)\.html/.test(read(`pages/${page}.html`)));
const cards = TOOL_CARDS.map(({ page }) => page);

const problems = [
  ...wrongMarkup,
  ...files.flatMap(file => sourceProblems(file, read(file))),
  ...[...called]
    .filter(([name]) => !published.has(name))
    .map(([name, file]) => `${file}: no index.ts publishes "${name}"`),
  ...tools
    .filter(page => !cards.includes(page))
    .map(page => `pages/${page}.html: has no entry in domain/tool-cards.ts`),
  ...cards
    .filter(page => !PAGES.includes(page))
    .map(page => `domain/tool-cards.ts: there is no page "${page}"`),
];

for (const problem of problems) console.error(`src/${problem}`);
process.exitCode = problems.length ? 1 : 0;
