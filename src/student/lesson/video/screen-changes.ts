import { isMobileDevice } from '../../../ui/helpers';
import { updateFullscreenButton } from './fullscreen';
import { handleOrientationChange, showMobileRotateNotice } from './rotation';

/** Phones report the new orientation before the page has its new size. */
const TURNING_MS = 100;

export function listenToScreen(): void {
  for (const event of ['fullscreenchange', 'webkitfullscreenchange']) {
    document.addEventListener(event, updateFullscreenButton);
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
