/*
 * On mobile devices, portrait shows the notice to rotate and landscape gives the video wrapper its
 * class; elsewhere the notice stays hidden.
 */
import { isMobileDevice } from '../../../ui/helpers';

const isPhoneHeld = (orientation: 'portrait' | 'landscape') =>
  isMobileDevice() && matchMedia(`(orientation: ${orientation})`).matches;

export function showMobileRotateNotice(): void {
  document.getElementById('mobile-rotate-notice')?.toggleAttribute('hidden', !isPhoneHeld('portrait'));
}

export function handleOrientationChange(): void {
  if (!isMobileDevice()) return;
  document.getElementById('video-wrapper')?.classList.toggle('landscape-mode', isPhoneHeld('landscape'));
}
