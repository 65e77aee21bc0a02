const nameOf = (field: HTMLInputElement) =>
  (field.labels?.[0]?.textContent ?? field.getAttribute('aria-label') ?? '').replace(/\s+/g, ' ').trim();

/**
 * The `value` of a number field that holds "95/100", or of a half-typed date, is empty, and saving it would erase
 * what stood there. Tells the person, and answers whether there is such a field on this part of the page.
 */
export function refuseBadInput(within: Element): boolean {
  const field = [...within.querySelectorAll('input')].find(
    input => input.validity.badInput && input.getClientRects().length,
  );
  if (!field) return false;
  const problem = field.type === 'number' ? 'takes a number only, such as 10.' : 'is not complete.';
  alert(`"${nameOf(field)}" ${problem}`);
  field.focus();
  return true;
}
