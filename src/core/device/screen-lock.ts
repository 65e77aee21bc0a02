async function request(): Promise<WakeLockSentinel | undefined> {
  try {
    return await navigator.wakeLock.request('screen');
  } catch {
    // Some browsers have none, and a battery saver refuses it.
  }
}

let lock: ReturnType<typeof request> | undefined;

/** Holds the screen's wake lock for as long as it is `wanted`: a phone goes dark while somebody thinks. */
export function keepScreenOn(wanted: boolean): void {
  if (wanted === Boolean(lock)) return;
  void lock?.then(held => held?.release());
  lock = wanted ? request() : undefined;
}

export async function canKeepScreenOn(): Promise<boolean> {
  const held = await request();
  await held?.release();
  return Boolean(held);
}

document.addEventListener('visibilitychange', () => {
  // The browser has released it when the page was hidden.
  if (!lock || document.hidden) return;
  keepScreenOn(false);
  keepScreenOn(true);
});
