// Runs inside the head before anything is painted, so it stands alone: no imports, no exports.
{
  const root = document.documentElement;
  const read = (store: () => Storage, key: string) => {
    try {
      return store().getItem(key);
    } catch {
      return null;
    }
  };
  const isClassroom = 'classroom' in root.dataset;
  const chosen = read(() => localStorage, isClassroom ? 'theme' : 'ovrana-theme');
  const prefersDark = !isClassroom && matchMedia('(prefers-color-scheme: dark)').matches;
  const isDark = chosen === 'dark' || (chosen !== 'light' && prefersDark);
  // The style guide starts light for everybody.
  if (root.dataset.page !== 'design-preview') root.dataset.theme = isDark ? 'dark' : 'light';

  if (root.dataset.forward) location.replace(root.dataset.forward);
  // Android empties a tab's store when it ends the browser, but not its history, which keeps the tab's names.
  const keepTabNames = () => {
    try {
      const isEmptied = !sessionStorage.length;
      const state = { ...history.state };
      for (const name of ['signed_out_guest', 'tab_name']) {
        if (isEmptied && state[name]) sessionStorage[name] = state[name];
        state[name] = sessionStorage[name];
      }
      history.replaceState(state, '');
    } catch {}
  };
  keepTabNames();
  // What the browser fills in again may be another teacher's words: the page's start looks first.
  const typist = history.state?.typed_by;
  if (typist && typist !== read(() => sessionStorage, 'ovrana_records_owner')) root.hidden = true;

  addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    keepTabNames();
    // The console asks its server anew whether this is still the administrator.
    if (root.dataset.page === 'admin') location.reload();
  });

  const queue = function (..._: unknown[]) {
    window.dataLayer ??= [];
    // biome-ignore lint/complexity/noArguments: an analytics tag reads `arguments` objects and skips arrays
    window.dataLayer.push(arguments);
  };
  window.__ovrConsent = (mode, isGranted) => {
    const state = isGranted ? 'granted' : 'denied';
    queue('consent', mode, {
      ad_storage: state,
      ad_user_data: state,
      ad_personalization: state,
      analytics_storage: state,
      ...(mode === 'default' && { wait_for_update: 500 }),
    });
  };
  window.__ovrConsent('default', false);

  // The start-up may change the address before the link of an e-mail is read.
  if (/access_token|error/.test(location.hash)) window.__ovrLink = location.hash;

  const pageName = /(student-portal|teacher-dashboard)(\.html)?$/.exec(location.pathname)?.[1];
  const address = new URL(location.href);
  if (pageName && !address.searchParams.has('page')) {
    address.searchParams.set('page', pageName);
    history.replaceState(history.state, '', address);
  }

  // The loading cover shows only when a stored session will be restored, and times out if no script arrives.
  const device = ['ovrana_session', 'ovrana_assessment_backup', 'ovrana_teacher_session'];
  const copies = [read(() => sessionStorage, device[0]) ?? device.map(key => read(() => localStorage, key))];
  if (isClassroom && /"(student|currentTeacher)":\{|"id":/.test(copies.join())) root.dataset.restoring = '';
  const uncover = setTimeout(() => delete root.dataset.restoring, 3000);

  // A page whose script did not arrive looks ready and does nothing. Where its HTML was cut, Chromium doesn't even ask for
  // the script, and only the preloads tell. Safari remembers a failure even over reloads, but takes what has been fetched
  // past its cache.
  let hasStarted = false;
  const wait = (ms: number) => new Promise(done => setTimeout(done, ms));
  const fetchAgain = async (url: string, pause = 1000): Promise<void> => {
    try {
      // Phones of 2021 lack the time limit.
      const response = await fetch(url, { cache: 'reload', signal: AbortSignal.timeout?.(60_000) });
      await response.blob();
      // Only a newer release takes a file away, and its page names others. A school's network may send its own page.
      if (response.status === 404 || (response.ok && !/html/.test(response.headers.get('Content-Type')!)))
        return;
    } catch {}
    await wait(pause);
    await fetchAgain(url, Math.min(2 * pause, 8000));
  };
  const replaceScripts = async ({ target }: Event) => {
    // A browser's extensions put scripts of their own into the page, under whole addresses.
    const files = [
      ...document.querySelectorAll<HTMLScriptElement & HTMLLinkElement>(
        'script[src^="./"],[rel=modulepreload][href^="./"]',
      ),
    ];
    if (hasStarted || !files.includes(target as (typeof files)[0])) return;
    removeEventListener('error', replaceScripts, true);
    clearTimeout(uncover);
    root.dataset.restoring = '';
    await Promise.all(files.map(({ src, href }) => fetchAgain(src || href)));
    // A script that something else keeps from running must not have the page reload in a circle.
    if (performance.navigation.type) await wait(10_000 - performance.now());
    if (!hasStarted) location.reload();
  };
  addEventListener('error', replaceScripts, true);

  // The second click of a double one on a link finds a quick next page there already.
  const holdSecond = (event: MouseEvent) => {
    if (event.detail < 2 || event.timeStamp > 500) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  document.addEventListener('click', holdSecond, true);

  // A control pressed before the page's script has arrived is remembered, and runs once it has started.
  let pressed: HTMLElement | undefined;
  const types = ['click', 'submit'];
  const note = (event: Event) => {
    const control = (event.target as Element).closest<HTMLElement>('[data-action]');
    const isForm = control instanceof HTMLFormElement;
    if (!control || control instanceof HTMLAnchorElement || (event.type === 'submit') !== isForm) return;
    event.preventDefault();
    pressed = control;
  };
  for (const type of types) document.addEventListener(type, note);
  window.__ovrPressed = () => {
    hasStarted = true;
    for (const type of types) document.removeEventListener(type, note);
    return pressed;
  };
}
