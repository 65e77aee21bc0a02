/** A picture just taken may lie on the clipboard. */
export function wipeClipboard(): void {
  navigator.clipboard?.writeText('').catch(() => {});
}
