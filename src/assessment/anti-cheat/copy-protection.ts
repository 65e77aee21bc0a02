import { page } from '../../core/page';
import { byId } from '../../ui/elements';

declare module '../../core/page' {
  interface PageOperations {
    __ovrProtectionBound?: boolean;
  }
}

/** A word that is dragged into a box is pasted there, too. */
const EVENTS = ['copy', 'cut', 'paste', 'contextmenu', 'dragstart', 'drop'];
const prevent = (event: Event) => event.preventDefault();

/** Keeps the whole page from copying and pasting until the signal ends it. Nothing of this is counted. */
export function addCopyPasteDisabling(signal: AbortSignal): void {
  for (const event of EVENTS) document.addEventListener(event, prevent, { signal });
}

function keepShortcuts(event: KeyboardEvent): void {
  if ((!event.ctrlKey && !event.metaKey) || !/^[cxva]$/i.test(event.key)) return;
  const selectsOwnText = /^a$/i.test(event.key) && (event.target as Element).matches('input, textarea');
  if (!selectsOwnText) event.preventDefault();
}

/** The questions themselves are never copied, whether the monitor is on or not. */
export function initializeAssessmentProtection(): void {
  if (page.__ovrProtectionBound) return;
  page.__ovrProtectionBound = true;
  const section = byId('assessment-section');
  for (const event of EVENTS) section.addEventListener(event, prevent);
  section.addEventListener('keydown', keepShortcuts);
}
