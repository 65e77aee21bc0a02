/** The first press selects what the page has filled in, so that the next code takes its place. */
export function selectUnchanged(field: HTMLInputElement): void {
  const select = () => {
    if (field.value === field.defaultValue) field.select();
  };
  field.addEventListener('focus', () => field.addEventListener('click', select, { once: true }));
}
