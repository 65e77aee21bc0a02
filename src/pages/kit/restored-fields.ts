type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

/** Never files, keys and the like: a browser restores none of them. */
const FIELDS = 'main :is(textarea, select, input:not([type=file], [type=password], [type=hidden]))';

const fields = () => [...document.querySelectorAll<Field>(FIELDS)];

const isAsMarkedUp = (field: Field) => {
  if (field instanceof HTMLSelectElement) {
    const usual = [...field.options].findIndex(option => option.defaultSelected);
    return field.selectedIndex < 0 || field.selectedIndex === Math.max(0, usual);
  }
  return /checkbox|radio/.test(field.type)
    ? (field as HTMLInputElement).checked === (field as HTMLInputElement).defaultChecked
    : field.value === field.defaultValue;
};

/**
 * After Back or a reload, browsers put back what was typed and chosen, and tell nobody. Firefox does so before the
 * page's script begins, which fills its fields itself, and Chromium after the page has loaded. So this is called first.
 */
export function followRestoredFields(): void {
  const [{ type = 'navigate' } = {}] = performance.getEntriesByType(
    'navigation',
  ) as PerformanceNavigationTiming[];
  if (type !== 'back_forward' && type !== 'reload') return;
  const early = new Map(fields().flatMap(field => (isAsMarkedUp(field) ? [] : [[field, field.value]])));
  addEventListener(
    'pageshow',
    () => {
      for (const field of fields()) {
        field.value = early.get(field) ?? field.value;
        if (isAsMarkedUp(field)) continue;
        for (const name of ['input', 'change']) field.dispatchEvent(new Event(name, { bubbles: true }));
      }
    },
    { once: true },
  );
}
