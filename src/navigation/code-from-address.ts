import { readKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { byId } from '../ui/elements';
import { selectUnchanged } from '../ui/select-unchanged';

const FOCUS_AFTER_MS = 150;

/** A link with the lesson's code, or the code last typed on the home page, leaves only the username to type. */
export function fillCodeFromAddress(): void {
  const code =
    new URLSearchParams(location.search).get('code') || readKey('localStorage', KEYS.lastLessonCode);
  const field = byId<HTMLInputElement>('classroom-code');
  selectUnchanged(field);
  if (!code || field.value) return;
  // As the default it is there again after a logout, which resets the form.
  field.defaultValue = code;
  // On a slow phone somebody may have tapped the field already: what they type takes the code's place.
  if (document.activeElement === field) field.select();
  setTimeout(() => {
    // Who is already typing another code must not go on in the username.
    if (document.activeElement !== document.body) return;
    document.querySelector<HTMLElement>('#student-username, #student-lrn')?.focus();
  }, FOCUS_AFTER_MS);
}
