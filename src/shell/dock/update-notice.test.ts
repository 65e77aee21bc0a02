/*
 * Checks when the update notice may appear and what removes it, on a real page with real dialogs.
 */
import { expect, it, vi } from 'vitest';
import { showScreen } from '../../testing/screen';
import { listenForSlowImports } from '../../ui/waiting/import-notice';
import { showUpdateToast } from './update-notice';

const notice = () => document.querySelector('.ovr-toast-update');

it('the news of a release waits for an open dialog, and stays until it is answered', async () => {
  showScreen('<div class="modal active"></div><dialog></dialog>');
  const dialog = document.querySelector('dialog')!;
  dialog.showModal();
  showUpdateToast();
  showUpdateToast();
  // One of two open dialogs is gone, so the notice must still wait for the other.
  document.querySelector('.modal')!.classList.remove('active');
  await new Promise(requestAnimationFrame);
  expect(notice()).toBeNull();
  vi.useFakeTimers();
  dialog.close();
  // Both waiting calls run now, and the second finds the first one's notice. The minute shows that
  // no timer takes it away.
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  expect(document.querySelectorAll('.ovr-toast-update')).toHaveLength(1);
  notice()!.querySelector<HTMLElement>('[aria-label=Close]')!.click();
  expect(notice()).toBeNull();
});

it('gives way to the notice of a part that is gone, which offers the reload too', () => {
  showScreen('');
  listenForSlowImports();
  showUpdateToast();
  expect(notice()).not.toBeNull();
  document.dispatchEvent(new CustomEvent('import-status', { detail: 'updated' }));
  // The other notice already has a button, so this call must add nothing.
  showUpdateToast();
  expect([notice(), document.querySelectorAll('.import-notice button').length]).toEqual([null, 1]);
});
