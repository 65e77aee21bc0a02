/**
 * Does what ends a message once it has been in sight for its time: whoever was away finds what was said meanwhile.
 * Answers how to call that off.
 */
export function whenSeenFor(ms: number, work: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const begin = () => {
    clearTimeout(timer);
    if (!document.hidden) timer = setTimeout(end, ms);
  };
  const cancel = () => {
    clearTimeout(timer);
    document.removeEventListener('visibilitychange', begin);
  };
  const end = () => {
    cancel();
    work();
  };
  document.addEventListener('visibilitychange', begin);
  begin();
  return cancel;
}
