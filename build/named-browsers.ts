import type { Plugin } from 'vite';

/** Gives every browser of a test run a name, by which it finds the platform of its own. */
export function namedBrowsers(): Plugin {
  let named = 0;
  return {
    name: 'ovrana-named-browsers',
    enforce: 'pre',
    configureServer({ middlewares }) {
      middlewares.use((request, response, next) => {
        const isPage = /^(document|iframe)$/.test(String(request.headers['sec-fetch-dest']));
        if (isPage && !request.headers.cookie?.includes('browser=')) {
          named += 1;
          response.setHeader('Set-Cookie', `browser=b${named}; Path=/`);
        }
        next();
      });
    },
  };
}
