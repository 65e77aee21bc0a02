/*
 * Puts the navigation bar into the dock once per page; for `a.html`, the link to `./a.html` is
 * marked as current, also for screen readers.
 */
import { elementOf } from '../markup';
import markup from './bottom-nav.html?markup';
import { addToDock } from './dock';

export function initMobileBottomNav(pageName: string): void {
  if (document.getElementById('ovr-mobile-bottom-nav')) return;
  const bar = elementOf(markup);
  const current = bar.querySelector(`[href="./${pageName}"]`);
  current?.classList.add('active');
  current?.setAttribute('aria-current', 'page');
  addToDock(bar);
}
