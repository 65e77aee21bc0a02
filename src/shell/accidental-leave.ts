/** Keeps a page open where the browser would leave it for something else than what its person has done. */
export function preventAccidentalLeave(): void {
  // Alt+164 writes “ñ”. Without Num Lock, its 4 and 6 are arrows, by which Alt goes to another page.
  document.addEventListener('keydown', event => {
    const isOfNumberPad = event.location === KeyboardEvent.DOM_KEY_LOCATION_NUMPAD;
    const target = event.target as HTMLElement;
    if (event.altKey && isOfNumberPad && (target.matches('input, textarea') || target.isContentEditable))
      event.preventDefault();
  });
  // The browser opens a file that is dropped beside its zone.
  for (const type of ['dragover', 'drop'] as const)
    document.addEventListener(type, event => {
      const { defaultPrevented, dataTransfer, target } = event;
      if (defaultPrevented || !dataTransfer?.types.includes('Files')) return;
      if ((target as Element).matches('[type="file"]')) return;
      event.preventDefault();
      dataTransfer.dropEffect = 'none';
    });
}
