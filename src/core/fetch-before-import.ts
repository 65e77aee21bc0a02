/**
 * Takes the place of Vite's preload helper in the built pages (see `build/preload-helper.ts`).
 *
 * Safari and all but the newest Chrome and Firefox remember a failed `import()` or `modulepreload` until the page
 * is reloaded. A failed `fetch` is not remembered, so the files are fetched into the HTTP cache first and
 * imported only when all of them are there.
 */
const STALLED_MS = 20_000;

const requests = new Map<string, Promise<unknown>>();
const failedBefore = new Set<string>();

async function fetchFile(url: string): Promise<void> {
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), STALLED_MS);
  // The cache may hold the sign-in page that a school network sent in place of the script.
  const cache = failedBefore.has(url) ? 'reload' : 'default';
  const response = await fetch(url, { cache, signal: controller.signal }).finally(() => clearTimeout(timer));
  if (!response.ok || response.headers.get('Content-Type')?.includes('html')) throw response.status;
  await response.arrayBuffer();
}

function addStyleSheet(href: string): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: '', href });
    link.onload = resolve;
    link.onerror = event => {
      link.remove();
      reject(event);
    };
    document.head.append(link);
  });
}

const cameWithPage = (url: string) =>
  [
    ...document.head.querySelectorAll<HTMLLinkElement & HTMLScriptElement>(
      'link[href]:not([rel=preload]), script[src]',
    ),
  ].some(({ href, src }) => (href ?? src) === url);

function fetchOnce(url: string): Promise<unknown> | undefined {
  if (!requests.has(url) && !cameWithPage(url)) {
    // A link doesn't tell why it failed, so style sheets are fetched first, too.
    const file = fetchFile(url).then(() => url.endsWith('.css') && addStyleSheet(url));
    const request = file.catch(cause => {
      requests.delete(url);
      failedBefore.add(url);
      throw new TypeError(`Failed to fetch ${url}`, { cause });
    });
    requests.set(url, request);
  }
  return requests.get(url);
}

export async function fetchBeforeImport<T>(
  load: () => Promise<T>,
  files: string[] = [],
  importer?: string,
): Promise<T> {
  await Promise.all(files.map(file => fetchOnce(new URL(file, importer).href)));
  return load();
}
