/** While the storage refuses the work on the screen, the bar does not call it saved. */
export function markUnsaved(isUnsaved: boolean): void {
  document.documentElement.toggleAttribute('data-unsaved', isUnsaved);
}
