import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

const source = fileURLToPath(new URL('../src/core/fetch-before-import.ts', import.meta.url));

/** Vite passes every `import()` and the files it needs to one helper. Ours survives a failed request. */
export function preloadHelper(): Plugin {
  // `import('./a.css')` makes an empty chunk, which Vite removes again.
  const stylesOnly = new Set<string>();
  return {
    name: 'ovrana-preload-helper',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      build: {
        modulePreload: {
          polyfill: false,
          // Vite leaves out a chunk that needs no other file.
          resolveDependencies: (chunk, files, { hostType }) =>
            hostType === 'js' && files.length === 0 && !stylesOnly.has(chunk) ? [chunk] : files,
        },
      },
    }),
    generateBundle(_, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type === 'chunk' && file.moduleIds.every(id => id.endsWith('.css')))
          stylesOnly.add(file.fileName);
      }
    },
    load: id =>
      id === '\0vite/preload-helper.js'
        ? `export { fetchBeforeImport as __vitePreload } from ${JSON.stringify(source)};`
        : undefined,
  };
}
