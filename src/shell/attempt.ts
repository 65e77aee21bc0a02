const instructions = () => document.getElementById('assessment-instructions-modal');

/** From the rules to the result. Meanwhile the shell shows nothing, plays nothing and takes no focus. */
export const isAttemptOnScreen = (): boolean =>
  document.body.classList.contains('in-assessment') || Boolean(instructions()?.classList.contains('active'));

/** Calls the listener whenever an attempt comes on screen or leaves it. Returns the function that stops it. */
export function watchAttempt(listener: (isOnScreen: boolean) => void): () => void {
  let last = isAttemptOnScreen();
  const observer = new MutationObserver(() => {
    if (isAttemptOnScreen() === last) return;
    last = !last;
    listener(last);
  });
  for (const element of [document.body, instructions()]) {
    if (element) observer.observe(element, { attributeFilter: ['class', 'style'] });
  }
  return () => observer.disconnect();
}

export function afterAttempt(work: () => void): void {
  if (!isAttemptOnScreen()) {
    work();
    return;
  }
  const stop = watchAttempt(() => {
    stop();
    work();
  });
}

/** What `listen` adds with the signal is off during an attempt, where a cheap phone feels every listener. */
export function outsideAttempts(listen: (signal: AbortSignal) => void): void {
  let listening: AbortController | undefined;
  const update = (isOnScreen: boolean) => {
    listening?.abort();
    listening = new AbortController();
    if (!isOnScreen) listen(listening.signal);
  };
  update(isAttemptOnScreen());
  watchAttempt(update);
}
