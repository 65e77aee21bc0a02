import { defineConfig } from 'vite';
import { PAGES, pages } from './build/pages';

export default defineConfig({
  root: 'src/pages',
  base: './',
  publicDir: '../../public',
  plugins: [pages()],
  build: {
    outDir: '../../dist',
    emptyOutDir: true,
    target: 'es2022',
    rollupOptions: { input: PAGES.map(page => `src/pages/${page}.html`) },
  },
});
