import { isDeviceFull } from '../../core/session/save-session';
import { sessionLife } from '../../core/session/session';
import { announce } from '../questions/announce';

/** Changes of answers, locks and lifelines in this page, and how many of them the platform has. */
let changes = 1;
let savedChanges = 0;
let isFailing = false;
/** The last thing a screen reader heard was bad news. */
let hasAnnouncedTrouble = false;

function troubleText(): string {
  if (!navigator.onLine) return 'Offline: answers are kept on this device';
  if (savedChanges === changes) return '';
  if (isDeviceFull()) return 'Not stored on this device: keep this page open until all is sent';
  return isFailing ? 'Not sent yet: answers are kept on this device' : '';
}

/** Says in words how safe the answers are; a screen reader hears bad news and its end, not every save. */
export function showSaveState(): void {
  const place = document.getElementById('save-state');
  if (!place) return;
  const trouble = troubleText();
  const allSaved = !trouble && savedChanges === changes;
  const text = trouble || (allSaved ? 'All answers saved' : 'Saved on this device');
  if (place.textContent === text) return;
  place.textContent = text;
  place.classList.toggle('save-trouble', Boolean(trouble));
  if (trouble || (hasAnnouncedTrouble && allSaved)) announce(text);
  hasAnnouncedTrouble = Boolean(trouble) || (hasAnnouncedTrouble && !allSaved);
}

/** To be called whenever an answer, a lock or the lifelines have changed. */
export function noteChange(): void {
  changes += 1;
  showSaveState();
}

/**
 * To be called before the record of a running attempt is put together. The returned function is to be told
 * whether the platform took it; what was changed meanwhile still waits.
 */
export function beginSending(): (isSaved: boolean) => void {
  const sentChanges = changes;
  const { signal } = sessionLife;
  return isSaved => {
    if (signal.aborted) return;
    if (isSaved) savedChanges = Math.max(savedChanges, sentChanges);
    isFailing = !isSaved;
    showSaveState();
  };
}

for (const event of ['online', 'offline']) window.addEventListener(event, showSaveState);
document.addEventListener('device-full', showSaveState);
