/*
 * Stacks a banner in the dock and lets each of its buttons dismiss it, which also stores a mark in
 * local storage. That mark is only written here, so another call shows the banner again.
 */
import { writeKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { publish } from '../../core/page';
import { elementOf } from '../markup';
import { addToDock, removeFromDock } from './dock';
import markup from './install-banner.html?markup';

/** Safari never offers the installation by itself. */
export function showInstallBanner(): void {
  const banner = elementOf(markup);
  const dismissIosBanner = () => {
    writeKey('localStorage', KEYS.installBannerDismissed, 'true');
    removeFromDock(banner);
  };
  for (const button of banner.querySelectorAll('button')) button.addEventListener('click', dismissIosBanner);
  publish({ dismissIosBanner });
  addToDock(banner);
}
