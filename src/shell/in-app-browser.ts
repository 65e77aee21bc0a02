import { byId } from '../ui/elements';
import './in-app-browser.css';
import { copyToClipboard } from '../core/files/clipboard';
import { publish } from '../core/page';
import { afterAttempt } from './attempt';
import markup from './in-app-browser.html?markup';
import notice from './in-app-notice.html?markup';
import { elementOf } from './markup';

const REASONS: Record<string, string> = {
  index: 'To ensure your assessment works correctly without sudden logouts or auto-submits',
  admin: 'To ensure the dashboard works correctly',
};

/** They make no files, or lead on to another page. */
const WITHOUT_WARNING = ['class-timer', 'privacy', 'terms', 'design-preview', 'assessment', 'results'];

async function copyLink(): Promise<void> {
  const isCopied = await copyToClipboard(location.href);
  byId('copy-success').hidden = !isCopied;
  byId('copy-failure').hidden = isCopied;
  byId('copy-address').textContent = location.href;
}

function show(pageName: string): void {
  if (!REASONS[pageName] || document.querySelector('.active[id$="-login-page"]')) {
    document.body.prepend(elementOf(notice));
    return;
  }
  const dialog = document.body.appendChild(elementOf<HTMLDialogElement>(markup));
  byId('in-app-reason').textContent = REASONS[pageName];
  document.body.style.overflow = 'hidden';
  dialog.showModal();
}

/**
 * Covers the page for good; the application goes on beneath it. Above a sign-in it only stands: who has no
 * other browser, or free data in this one alone, can still take the lesson.
 */
export function warnOfInAppBrowser(pageName: string): void {
  if (WITHOUT_WARNING.includes(pageName)) return;
  publish({ copyLink });
  afterAttempt(() => show(pageName));
}
