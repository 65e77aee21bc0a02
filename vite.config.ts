import { resolve } from 'node:path';
import { defineConfig } from 'vite';
import { headScript } from './build/head-script.ts';
import { PAGES, pages } from './build/pages.ts';

export default defineConfig({
  root: 'src/pages',
  base: './',
  publicDir: '../../public',
  plugins: [pages(), headScript()],
  build: {
    outDir: '../../dist',
    emptyOutDir: true,
    target: 'es2022',
    modulePreload: { polyfill: false },
    rollupOptions: { input: PAGES.map(page => resolve(`src/pages/${page}.html`)) },
  },
});
