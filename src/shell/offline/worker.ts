// The service worker, built to `sw.js`. It stands alone: no imports, no exports.

/** Written in front of this script by `build/service-worker.ts`. */
declare const OFFLINE_BUILD: import('../../domain/offline').OfflineBuild;

{
  interface WorkerEvent {
    request: Request;
    data?: { type?: string; page?: string };
    waitUntil(work: Promise<unknown>): void;
    respondWith(reply: Promise<Response>): void;
  }

  // The compiler's library for workers can't be loaded beside the one for pages.
  const worker = self as unknown as {
    addEventListener(type: string, listener: (event: WorkerEvent) => void): void;
    skipWaiting(): Promise<void>;
    clients: { claim(): Promise<void> };
  };

  const { cache: CACHE_NAME, pages, installFiles } = OFFLINE_BUILD;
  const ROOT = new URL('./', location.href).href;
  const SLOW_MS = 3000;
  /** The cache entry that tells the next build which files this one needs. */
  const LISTED_FILES = 'listed-files';
  const OFFLINE = 'Offline: Network currently unavailable. Please check your internet connection.';

  const openCache = () => caches.open(CACHE_NAME);
  const isPage = (name: string) => Object.keys(pages).includes(name);
  const storedKeys = async () => (await (await openCache()).keys()).map(({ url }) => url.slice(ROOT.length));
  const store = async (key: string, reply: Response) => (await openCache()).put(key, reply);
  const storedReply = (key: string) =>
    caches.match(key, { cacheName: CACHE_NAME, ignoreVary: true }).catch(() => undefined);

  /** A school network's sign-in page comes with status 200 too. */
  const isFile = (reply: Response) =>
    reply.status === 200 && !reply.headers.get('Content-Type')?.includes('html');

  async function keepFile(file: string): Promise<void> {
    if (await storedReply(file)) return;
    let reply = await fetch(file);
    if (!isFile(reply)) reply = await fetch(file, { cache: 'reload' });
    if (!isFile(reply)) throw new Error(`${file} was answered with ${reply.status}`);
    await store(file, reply);
  }

  /** The HTML goes in last, and only if it is of this build, so a stored page is always whole. */
  async function keepPage(name: string): Promise<void> {
    const { entry, files } = pages[name];
    await Promise.all(files.map(keepFile));
    const reply = await fetch(name === 'index' ? './' : name, { cache: 'no-cache' });
    const html = await reply.text();
    if (!reply.ok || !html.includes(entry)) throw new Error(`${name} is not the page of this build`);
    // A copy, since a reply that was redirected may not answer a navigation.
    const copy = new Response(html, { headers: reply.headers });
    // The one header that a page can read of itself: see `isStoredPage`.
    copy.headers.set('Server-Timing', 'stored-page');
    await store(name, copy);
  }

  async function install(): Promise<void> {
    await Promise.all((await storedKeys()).filter(isPage).map(keepPage));
    await worker.skipWaiting();
  }

  /** The previous build's files stay, for the pages that are still open with it. */
  async function activate(): Promise<void> {
    for (const name of await caches.keys()) {
      if (name === CACHE_NAME) continue;
      console.log('🧹 [Ovrana SW] Clearing deprecated cache:', name);
      await caches.delete(name);
    }
    const current = Object.values(pages).flatMap(({ files }) => files);
    const previous: string[] = (await (await storedReply(LISTED_FILES))?.json()) ?? [];
    const needed = new Set([...current, ...previous, ...installFiles, ...Object.keys(pages)]);
    const cache = await openCache();
    for (const key of await storedKeys()) if (!needed.has(key)) await cache.delete(key);
    await store(LISTED_FILES, new Response(JSON.stringify([...new Set(current)])));
    await worker.clients.claim();
  }

  /** For a page that can't be had: the home page, else a way to any other, since the browser would show its error. */
  async function anyStoredPage({ referrer }: Request): Promise<Response> {
    const home = await storedReply('index');
    if (home) return home;
    const keys = await storedKeys();
    // A teacher who logs out leaves for the home page, and finds her sign-in on the dashboard.
    const nearest = referrer.startsWith(`${ROOT}teacher-dashboard`) ? 'teacher-dashboard' : 'student-portal';
    const name = [nearest, ...Object.keys(pages)].find(name => keys.includes(name));
    return name ? Response.redirect(ROOT + name) : Response.error();
  }

  async function answerPage(request: Request, name: string): Promise<Response> {
    const network = fetch(request).catch(() => undefined);
    const copy = await storedReply(name);
    if (!copy) return (await network) ?? anyStoredPage(request);
    const slow = new Promise<undefined>(done => setTimeout(done, SLOW_MS));
    const reply = await Promise.race([network, slow]);
    return reply && reply.status < 500 ? reply : copy;
  }

  async function fetchAndStore(event: WorkerEvent, key: string): Promise<Response> {
    const reply = await fetch(event.request);
    // A full device must not cost the page its file.
    if (isFile(reply)) event.waitUntil(store(key, reply.clone()).catch(() => {}));
    return reply;
  }

  const offlineReply = () =>
    new Response(JSON.stringify({ error: OFFLINE, offline: true }), {
      status: 503,
      headers: { 'Content-Type': 'application/json' },
    });

  /** Undefined leaves the request to the browser: other hosts, other methods, the auth service. */
  function answer(event: WorkerEvent): Promise<Response> | undefined {
    const { request } = event;
    if (request.method !== 'GET' || !request.url.startsWith(ROOT)) return;
    const [path] = request.url.slice(ROOT.length).split(/[?#]/);
    const name = path.replace(/\.html$/, '') || 'index';
    if (path.startsWith('api/')) return fetch(request).catch(offlineReply);
    if (request.mode === 'navigate' && isPage(name)) return answerPage(request, name);
    if (path.startsWith('assets/')) return storedReply(path).then(copy => copy ?? fetchAndStore(event, path));
    if (installFiles.includes(path)) {
      return fetchAndStore(event, path).catch(async () => (await storedReply(path)) ?? Response.error());
    }
  }

  worker.addEventListener('install', event => event.waitUntil(install()));
  worker.addEventListener('activate', event => event.waitUntil(activate()));
  worker.addEventListener('fetch', event => {
    const reply = answer(event);
    if (reply) event.respondWith(reply);
  });
  worker.addEventListener('message', event => {
    const { type, page = '' } = event.data ?? {};
    if (type === 'SKIP_WAITING') void worker.skipWaiting();
    if (type !== 'KEEP_PAGE' || !isPage(page)) return;
    event.waitUntil(keepPage(page).catch(error => console.warn('⚠️ [Ovrana SW] Page not kept:', error)));
  });
}
