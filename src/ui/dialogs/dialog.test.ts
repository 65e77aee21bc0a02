/*
 * Runs the dialog stack in a real browser with the user agent faked as Android, the condition for
 * `closeOnBack` to create a watcher. Both dialogs are opened in document order, because the last
 * active `.modal` in the document counts as uppermost.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { findAll, showScreen } from '../../testing/screen';
import { hideDialog, listenForDialogKeys, showDialog } from './dialog';

test('Back on an Android phone closes one dialog after the other, and none that asks first', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android 12');
  const dialog = '<div class="modal"><button data-close>Close</button></div>';
  showScreen(`<div id="modal-overlay"></div>${dialog}${dialog}`);
  const dialogs = findAll('.modal');
  const [below, above] = dialogs;
  const open = () => dialogs.map(({ className }) => className.includes('active'));
  let isRefused = true;
  // While `isRefused` is true the click ends here, so the dialog stays active as if it had asked
  // first.
  below.onclick = () => isRefused || hideDialog(below);
  above.onclick = () => hideDialog(above);
  for (const shown of dialogs) showDialog(shown);
  // A desktop browser has no such Back, but takes Escape for the same request. Nobody listens to the key itself here.
  const goBack = () => userEvent.keyboard('{Escape}');
  await goBack();
  expect(open()).toEqual([true, false]);
  await goBack();
  // The refused request used up its watcher; the third one arrives only because `letBackClose`
  // sets up another after each.
  expect(open()).toEqual([true, false]);
  isRefused = false;
  await goBack();
  expect(open()).toEqual([false, false]);
});

test('Escape on the keyboard of an Android tablet closes one dialog, too', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android 12');
  listenForDialogKeys();
  const dialog = '<div class="modal"><button data-close>Close</button></div>';
  showScreen(`<div id="modal-overlay"></div>${dialog}${dialog}`);
  const dialogs = findAll('.modal');
  for (const shown of dialogs) {
    shown.onclick = () => hideDialog(shown);
    showDialog(shown);
  }
  // Key listener and watcher both hear this; without the listener's `preventDefault` both dialogs
  // would close.
  await userEvent.keyboard('{Escape}');
  expect(dialogs.map(({ className }) => className.includes('active'))).toEqual([true, false]);
});
