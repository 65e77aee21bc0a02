/** The first press selects what the page has filled in, so that the next code takes its place, also from the menu's "Paste". */
export function selectUnchanged(field: HTMLInputElement): void {
  const select = () => {
    if (field.value === field.defaultValue) field.select();
  };
  field.addEventListener('focus', () => {
    for (const press of ['click', 'contextmenu']) field.addEventListener(press, select, { once: true });
  });
}
