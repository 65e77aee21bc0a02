const instructions = () => document.getElementById('assessment-instructions-modal');

/**
 * Whether a student is between the assessment's instructions and its result. Meanwhile the shell shows no notices, plays
 * no sounds and takes no focus.
 */
export const isAttemptOnScreen = (): boolean =>
  document.body.classList.contains('in-assessment') || Boolean(instructions()?.classList.contains('active'));

/** Tells whether an attempt is on screen: at once, and whenever one comes or leaves until `stop` is called. */
export function watchAttempt(listener: (isOnScreen: boolean, stop: () => void) => void): void {
  let last: boolean | undefined;
  const tell = () => {
    const isOnScreen = isAttemptOnScreen();
    if (isOnScreen === last) return;
    last = isOnScreen;
    listener(isOnScreen, () => observer.disconnect());
  };
  const observer = new MutationObserver(tell);
  for (const element of [document.body, instructions()]) {
    if (element) observer.observe(element, { attributeFilter: ['class', 'style'] });
  }
  tell();
}

export const afterAttempt = (work: () => void): void =>
  watchAttempt((isOnScreen, stop) => {
    if (isOnScreen) return;
    stop();
    work();
  });

/** During an attempt, removes the listeners that `listen` has added with the signal: they slow cheap phones down. */
export function outsideAttempts(listen: (signal: AbortSignal) => void): void {
  let listening: AbortController | undefined;
  watchAttempt(isOnScreen => {
    listening?.abort();
    listening = new AbortController();
    if (!isOnScreen) listen(listening.signal);
  });
}
