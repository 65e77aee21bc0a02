const nameOf = (field: HTMLInputElement) =>
  (field.labels?.[0]?.textContent ?? field.getAttribute('aria-label') ?? '').replace(/\s+/g, ' ').trim();

/** What was typed into number fields since their last deletion. */
const typed = new WeakMap<EventTarget, string>();
addEventListener('beforeinput', ({ target, data }) => {
  if (target instanceof HTMLInputElement && target.type === 'number')
    typed.set(target, data ? (typed.get(target) ?? '') + data : '');
});

/**
 * Chromium leaves out what belongs to no number: "95/100" becomes 95100, and "2,5" 25. After "60%" it is right to, and
 * in "1,000".
 */
function isJoined(field: HTMLInputElement): boolean {
  const [, before, after] = /(\d?)(?!,\d{3}$)[^-+.e\d]+(\d+)$/i.exec(typed.get(field) ?? '') ?? [];
  return Boolean(after) && field.value !== after && field.value.endsWith(before + after);
}

export const isBadInput = (field: HTMLInputElement): boolean => field.validity.badInput || isJoined(field);

/**
 * The `value` of a number field that holds "95/100", or of a half-typed date, is empty, and saving it would erase
 * what stood there. Tells the person, and answers whether there is such a field on this part of the page.
 */
export function refuseBadInput(within: Element): boolean {
  const field = [...within.querySelectorAll('input')].find(
    input => isBadInput(input) && input.getClientRects().length,
  );
  if (!field) return false;
  const problem = field.type === 'number' ? 'takes a number only, such as 10.' : 'is not complete.';
  alert(`"${nameOf(field)}" ${problem}`);
  field.focus();
  return true;
}
