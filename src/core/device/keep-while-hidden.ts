import { readJson, removeKey, writeKey } from './browser-storage';

/**
 * Phones drop hidden pages without asking. Answers the work that this page held when that happened. A reload does ask,
 * and begins anew.
 */
export function keepWhileHidden<Work>(key: string, work: () => Work | false): Work | null {
  const kept = readJson<Work>('sessionStorage', key);
  let isLeaving = false;
  const keep = () => {
    if (isLeaving) return;
    const held = document.hidden && work();
    if (held) writeKey('sessionStorage', key, JSON.stringify(held));
    else removeKey('sessionStorage', key);
  };
  if (!document.hidden) keep();
  document.addEventListener('visibilitychange', keep);
  addEventListener('pagehide', () => {
    isLeaving = true;
  });
  addEventListener('pageshow', () => {
    isLeaving = false;
  });
  return kept;
}
