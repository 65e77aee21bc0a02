import { expect, it, vi } from 'vitest';
import { showScreen } from '../../testing/screen';
import { showUpdateToast } from './update-notice';

const notice = () => document.querySelector('.ovr-toast-update');

it('the news of a release waits for an open dialog, and stays until it is answered', async () => {
  showScreen('<div class="modal active"></div><dialog></dialog>');
  const dialog = document.querySelector('dialog')!;
  dialog.showModal();
  showUpdateToast();
  showUpdateToast();
  document.querySelector('.modal')!.classList.remove('active');
  await new Promise(requestAnimationFrame);
  expect(notice()).toBeNull();
  vi.useFakeTimers();
  dialog.close();
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  expect(document.querySelectorAll('.ovr-toast-update')).toHaveLength(1);
  notice()!.querySelector<HTMLElement>('[aria-label=Close]')!.click();
  expect(notice()).toBeNull();
});
