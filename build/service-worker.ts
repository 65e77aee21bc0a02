/*
 * Builds `sw.js` once the built pages are in the bundle. Each page's HTML gives the names of its
 * scripts and pictures, the lists below add what it imports later, and a walk through the bundle
 * adds what those files need in turn. The result is written as the constant `OFFLINE_BUILD` in
 * front of the minified worker script.
 */
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { minify, type Plugin, type Rolldown, transformWithOxc } from 'vite';
import { type OfflineBuild, PAGE_CACHE } from '../src/domain/offline.ts';
import { PAGES } from './pages.ts';

const source = fileURLToPath(new URL('../src/shell/offline/worker.ts', import.meta.url));

// What a page imports later and must have offline, by module path. Never studios, file readers or writers.
const SHELL = ['/src/shell/index.ts', '/src/shell/palette/index.ts'];
const CLASSROOM = [
  '/src/pages/classroom/student-bundle.ts',
  '/src/pages/classroom/lazy-actions.ts',
  '/src/assessment/attempt/not-you.ts',
  '/src/student/lesson/video/index.ts',
  '/src/student/demo/index.ts',
  '/src/shell/support/index.ts',
  '/src/shell/problem-report/index.ts',
  '/node_modules/@supabase/postgrest-js/',
];
const LATER: Record<string, string[]> = {
  index: CLASSROOM,
  'student-portal': CLASSROOM,
  'teacher-dashboard': [...CLASSROOM, '/src/pages/classroom/teacher-bundle.ts'],
  // It also reads the saved decks.
  'ppt-generator': ['/src/domain/presentations/read-deck.ts'],
};

function chunkOf(bundle: Rolldown.OutputBundle, path: string): string {
  const chunk = Object.values(bundle).find(
    file => file.type === 'chunk' && [file.facadeModuleId, ...file.moduleIds].some(id => id?.includes(path)),
  );
  // Stops the build, since a module that has moved would otherwise go missing offline without a
  // word.
  if (!chunk) throw new Error(`The service worker is to keep ${path}, which is in no chunk`);
  return chunk.fileName;
}

/** A page's scripts, all that they import statically, its pictures, and the styles that it doesn't hold itself. */
function offlineFilesOf(
  bundle: Rolldown.OutputBundle,
  page: string,
  html: string,
): OfflineBuild['pages'][string] {
  const scripts = [...html.matchAll(/<script[^>]* src="\.\/([^"]+)"/g)].map(([, name]) => name);
  const pictures = [...html.matchAll(/<img[^>]* src="\.\/([^"]+)"/g)].map(([, name]) => name);
  const later = [...SHELL, ...(LATER[page] ?? [])].map(path => chunkOf(bundle, path));
  // A page that holds a sheet's styles itself still links that sheet, but as `disabled`.
  const isInlined = (sheet: string) => html.includes(`disabled crossorigin href="./${sheet}"`);
  const files = new Set([...scripts, ...pictures, ...later]);
  // A Set's loop also visits names added while it runs, so imports of imports are followed. A name
  // already in the set isn't added again, which ends the walk on circular imports.
  for (const name of files) {
    const file = bundle[name];
    if (file?.type !== 'chunk') continue;
    for (const imported of file.imports) if (bundle[imported]) files.add(imported);
    for (const sheet of file.viteMetadata?.importedCss ?? []) if (!isInlined(sheet)) files.add(sheet);
  }
  // Sorted, so that the order of the walk doesn't show in the output. The page's last script
  // counts as its entry.
  return { entry: scripts.at(-1)!, files: [...files].sort() };
}

/** Writes `sw.js`: the worker's script, behind the list of what each page needs. */
export function serviceWorker(): Plugin {
  let publicDir = '';
  return {
    name: 'ovrana-service-worker',
    apply: 'build',
    configResolved(config) {
      publicDir = config.publicDir;
    },
    generateBundle: {
      // After Vite has written the pages.
      order: 'post',
      async handler(_, bundle) {
        const pages = PAGES.map(page => [
          page,
          String((bundle[`${page}.html`] as Rolldown.OutputAsset).source),
        ]);
        // The version is cut from a hash over the names and HTML of all pages, so a change in one
        // of them gives another version.
        const build: OfflineBuild = {
          cache: PAGE_CACHE,
          version: createHash('sha256').update(pages.join()).digest('hex').slice(0, 16),
          pages: Object.fromEntries(pages.map(([page, html]) => [page, offlineFilesOf(bundle, page, html)])),
          installFiles: readdirSync(publicDir).filter(name => /manifest|icon/.test(name)),
        };
        const { code } = await transformWithOxc(readFileSync(source, 'utf8'), source);
        const script = `const OFFLINE_BUILD=${JSON.stringify(build)};\n${(await minify(source, code)).code}`;
        this.emitFile({ type: 'asset', fileName: 'sw.js', source: script });
      },
    },
  };
}
