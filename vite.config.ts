import { resolve } from 'node:path';
import { defineConfig } from 'vite';
import { headScript } from './build/head-script.ts';
import { PAGES, pages } from './build/pages.ts';
import { preloadHelper } from './build/preload-helper.ts';
import { serviceWorker } from './build/service-worker.ts';
import { studentChunks } from './build/student-chunks.ts';

export default defineConfig({
  root: 'src/pages',
  base: './',
  publicDir: '../../public',
  plugins: [pages(), headScript(), preloadHelper(), studentChunks(), serviceWorker()],
  build: {
    outDir: '../../dist',
    emptyOutDir: true,
    target: 'es2022',
    // The file readers and writers are large, and are fetched only when they are used.
    chunkSizeWarningLimit: 1500,
    reportCompressedSize: false,
    rollupOptions: {
      input: PAGES.map(page => resolve(`src/pages/${page}.html`)),
      output: {
        // Many web servers don't know `.mjs`, and browsers run no script that comes as a binary file.
        assetFileNames: ({ names: [name] }) =>
          `assets/[name]-[hash]${name?.endsWith('.mjs') ? '.js' : '[extname]'}`,
      },
    },
  },
});
