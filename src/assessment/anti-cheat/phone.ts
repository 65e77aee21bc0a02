import { isMobileDevice } from '../../ui/helpers';

/** Whether the screen is touched: also tablets that present themselves as desktops. */
export const isPhone = (): boolean =>
  isMobileDevice() ||
  matchMedia('(pointer: coarse)').matches ||
  (navigator.maxTouchPoints > 0 && navigator.userAgent.includes('Macintosh'));
