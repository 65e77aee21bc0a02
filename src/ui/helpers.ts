/** Calls once, `wait` ms after the last of a burst of calls, with that call's arguments. */
export function debounce<Args extends unknown[]>(
  func: (...args: Args) => unknown,
  wait: number,
): (...args: Args) => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (...args) => {
    clearTimeout(timer);
    timer = setTimeout(() => func(...args), wait);
  };
}

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#039;',
};

/** For text that leaves the page as markup, in documents and printouts; screens use templates. */
export function escapeHtml(value: unknown): string {
  return value === null || value === undefined
    ? ''
    : String(value).replace(/[&<>"']/g, sign => ENTITIES[sign]);
}

/** Base64 of the text's UTF-8 bytes: stable ids for groups whatever letters their names hold. */
export function safeBtoa(text?: unknown): string {
  const bytes = new TextEncoder().encode(String(text ?? ''));
  return btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''));
}

export const isMobileDevice = (): boolean =>
  /Android|webOS|iPhone|iPad|iPod|BlackBerry|IEMobile|Opera Mini/i.test(navigator.userAgent);
