import { isMobileDevice } from '../../../ui/helpers';
import { updateFullscreenButton } from './fullscreen';
import { handleOrientationChange, showMobileRotateNotice } from './rotation';

/** Phones report the new orientation before the page has its new size. */
const TURNING_MS = 100;

function handleFullscreenChange(): void {
  updateFullscreenButton();
  // The button lies outside the enlarged video, where the browser takes the focus from it.
  if (document.activeElement === document.body) document.getElementById('fullscreen-btn')?.focus();
}

export function listenToScreen(): void {
  for (const event of ['fullscreenchange', 'webkitfullscreenchange']) {
    document.addEventListener(event, handleFullscreenChange);
  }
  addEventListener('orientationchange', () => {
    setTimeout(() => {
      showMobileRotateNotice();
      handleOrientationChange();
    }, TURNING_MS);
  });
  if (!isMobileDevice()) return;
  addEventListener('resize', showMobileRotateNotice);
  showMobileRotateNotice();
}
