import { createReadStream } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

const NAME = 'pdfjs-dist/legacy/build/pdf.worker.min.mjs';

/**
 * Serves the worker of the PDF reader as it is. It imports nothing, and to look for that in a megabyte takes the
 * development server 10 s and more on a busy machine, in which the first test that reads a PDF gives up.
 */
export function unreadWorker(): Plugin {
  const file = fileURLToPath(import.meta.resolve(NAME));
  return {
    name: 'ovrana-unread-worker',
    enforce: 'pre',
    configureServer({ middlewares }) {
      middlewares.use((request, response, next) => {
        if (!request.url?.endsWith(NAME)) return next();
        response.setHeader('Content-Type', 'text/javascript');
        createReadStream(file).pipe(response);
      });
    },
  };
}
