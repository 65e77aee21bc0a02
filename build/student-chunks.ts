import { fileURLToPath } from 'node:url';
import type { Plugin, Rolldown } from 'vite';
import { PAGES } from './pages.ts';

const inSrc = (path: string) => fileURLToPath(new URL(`../src/${path}`, import.meta.url));

const PORTAL = 'student-portal';
const CLASSROOM_PAGES = ['index', PORTAL, 'teacher-dashboard'];
const BUNDLE = inSrc('pages/classroom/student-bundle.ts');

/** Below the features. Loading one of these starts nothing, so a page may get it without having asked. */
const isLibrary = (id: string) =>
  /^\0icon:|\/node_modules\/|\/src\/(core|domain|ui)\//.test(id) && !/\.css$|\/src\/\w+\/index\.ts$/.test(id);

/** Most pages have the feature locks, which do nothing until a page starts them. */
const isLocks = (id: string) => id.includes('/src/admin/locks/');

type Graph = Pick<Rolldown.PluginContext, 'getModuleInfo'>;

function reachedFrom(graph: Graph, roots: string[], { lazily = false } = {}): Set<string> {
  const reached = new Set(roots);
  for (const id of reached) {
    const { importedIds = [], dynamicallyImportedIds = [] } = graph.getModuleInfo(id) ?? {};
    for (const next of [...importedIds, ...(lazily ? dynamicallyImportedIds : [])]) reached.add(next);
  }
  return reached;
}

/**
 * Left alone, the bundler makes a chunk for every set of pages that share a module, and the student's files fall
 * into dozens. Here the libraries on the student's way go into three, however many pages share them.
 */
function chunkNames(graph: Graph): Map<string, string> {
  // Every page links the base styles; among the classroom's modules, they would bring all of those along.
  const kit = reachedFrom(graph, [inSrc('pages/kit/start.ts'), inSrc('ui/styles/index.css')]);
  const portal = reachedFrom(graph, [inSrc(`pages/${PORTAL}.html`)]);
  const bundle = reachedFrom(graph, [BUNDLE]);
  const otherPages = PAGES.filter(page => !CLASSROOM_PAGES.includes(page));
  const elsewhere = reachedFrom(
    graph,
    otherPages.map(page => inSrc(`pages/${page}.html`)),
    { lazily: true },
  );

  const index = reachedFrom(graph, [inSrc('pages/index.html')]);

  const names = new Map<string, string>();
  for (const id of new Set([...portal, ...bundle])) {
    if (kit.has(id) || isLocks(id) || (isLibrary(id) && elsewhere.has(id))) names.set(id, 'kit');
    else if (portal.has(id) && index.has(id)) names.set(id, 'classroom');
    else if (isLibrary(id)) names.set(id, portal.has(id) ? 'classroom' : 'attempt-rules');
  }
  return names;
}

/** The files that `import()` of the student's bundle will ask for. */
function filesOfBundle(bundle: Rolldown.OutputBundle): Set<string> {
  const chunks = Object.values(bundle).filter(file => file.type === 'chunk');
  const files = new Set(
    chunks.filter(chunk => chunk.moduleIds.includes(BUNDLE)).map(chunk => chunk.fileName),
  );
  for (const name of files) {
    const file = bundle[name];
    if (file?.type !== 'chunk') continue;
    for (const next of [...file.imports, ...(file.viteMetadata?.importedCss ?? [])]) files.add(next);
  }
  return files;
}

/** Keeps the way from the portal to the first question to few files, all asked for by the page itself. */
export function studentChunks(): Plugin {
  let names = new Map<string, string>();
  return {
    name: 'ovrana-student-chunks',
    apply: 'build',
    buildEnd() {
      names = chunkNames(this);
    },
    outputOptions: options => ({
      ...options,
      codeSplitting: {
        groups: ['kit', 'classroom', 'attempt-rules'].map(name => ({
          name,
          test: (id: string) => names.get(id) === name,
        })),
      },
    }),
    transformIndexHtml: {
      order: 'post',
      handler(html, { path, bundle }) {
        if (!bundle || !path.endsWith(`/${PORTAL}.html`)) return;
        // Not `modulepreload`, whose failure a browser remembers (see `core/fetch-before-import.ts`).
        return [...filesOfBundle(bundle)]
          .filter(name => !html.includes(name))
          .map(name => ({
            tag: 'link',
            attrs: {
              rel: 'preload',
              as: name.endsWith('.css') ? 'style' : 'fetch',
              crossorigin: true,
              fetchpriority: 'low',
              href: `./${name}`,
            },
            injectTo: 'head' as const,
          }));
      },
    },
  };
}
