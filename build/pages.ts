import { readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, relative, resolve, sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import { Eta } from 'eta';
import { renderSVG } from 'uqr';
import type { Plugin } from 'vite';
import { MAX_VIOLATIONS } from '../src/domain/attempts/max-violations.ts';
import { TOOL_CARDS } from '../src/domain/tool-cards.ts';

const src = resolve(dirname(fileURLToPath(import.meta.url)), '../src');
const iconSets = ['solid', 'regular', 'brands'];
const icons = dirname(createRequire(import.meta.url).resolve('@fortawesome/fontawesome-free/package.json'));

/** Every `.html` in `src/pages/` is a page. */
export const PAGES = readdirSync(`${src}/pages`)
  .filter(name => name.endsWith('.html'))
  .map(name => name.slice(0, -'.html'.length));

/** The drawing of one icon, as it stands inside a page, in the colour of the text unless it gets one of its own. */
function icon(name: string, color?: string): string {
  for (const set of iconSets) {
    try {
      const file = readFileSync(`${icons}/svgs/${set}/${name}.svg`, 'utf8');
      const [, viewBox] = /viewBox="([^"]+)"/.exec(file)!;
      const [, path] = /<path[^>]* d="([^"]+)"/.exec(file)!;
      return `<svg class="icon" viewBox="${viewBox}"${color ? ` color="${color}"` : ''} aria-hidden="true"><path d="${path}"/></svg>`;
    } catch {}
  }
  throw new Error(`There is no icon "${name}"`);
}

const eta = new Eta({
  views: src,
  defaultExtension: '',
  cache: false,
  autoTrim: false,
  functionHeader:
    'const { page, settings, icon } = it; const part = (name, values) => include(name, { ...it, ...values });',
});

/** Puts a page or a screen together from the parts it names; `page` tells the parts where they stand. */
function assemble(markup: string, page: string, settings: Record<string, unknown>): string {
  return eta.renderString(markup, {
    page,
    settings,
    icon,
    qrCode: renderSVG,
    toolCards: TOOL_CARDS,
    maxViolations: MAX_VIOLATIONS,
  });
}

export const assembledFile = (file: string, page: string): string =>
  assemble(readFileSync(`${src}/${file}`, 'utf8'), page, {});

/** What these have in common goes into the few files that `student-chunks.ts` makes. */
const ON_STUDENTS_WAY = ['assessment', 'navigation', 'results', 'student'];

/**
 * - Pages are assembled from the screens and dialogs in `src/`: `<%~ part('/student/sign-in.html') %>`.
 *   A second argument gives the part values, which it reads from `it`. `settings` holds the `VITE_` settings.
 * - `import clock from 'icon:clock'` gives an icon as a template, so that a page ships only what it shows.
 * - `import markup from './sign-in.html?markup'` gives tests the very markup that a page shows
 *   (`?markup&page=index` for the page it stands on, `student-portal` where none is named).
 */
export function pages(): Plugin {
  let settings = {};
  return {
    name: 'ovrana-pages',
    enforce: 'pre',
    configResolved({ env }) {
      settings = env;
    },
    transformIndexHtml: {
      order: 'pre',
      handler(html, { path, server }) {
        const page = assemble(html, path.replace(/^.*\/|\.html$/g, '') || 'index', settings);
        // While it is being written, a page can't name files above its own folder.
        return server ? page.replaceAll('href="../', `href="/@fs${src}/`) : page;
      },
    },
    resolveId(id, importer) {
      if (!id.startsWith('icon:')) return;
      // Each folder gets its own copy: an icon that two of them shared would be a request of its own.
      const folder = relative(src, importer ?? src).split(sep)[0];
      return `\0${id}?${ON_STUDENTS_WAY.includes(folder) ? 'student' : folder}`;
    },
    load(id) {
      if (id.startsWith('\0icon:')) {
        return `import { html } from 'lit-html';\nexport default html\`${icon(id.slice(6).split('?')[0])}\`;`;
      }
      const [file, query] = id.split('?');
      if (file.endsWith('.html') && query?.startsWith('markup')) {
        this.addWatchFile(file);
        const page = new URLSearchParams(query).get('page') ?? 'student-portal';
        return `export default ${JSON.stringify(assemble(readFileSync(file, 'utf8'), page, settings))};`;
      }
    },
    configureServer(server) {
      server.watcher.add(src);
      server.watcher.on('change', file => {
        if (file.endsWith('.html')) server.ws.send({ type: 'full-reload' });
      });
    },
  };
}
