import { byId } from '../ui/elements';
import './in-app-browser.css';
import { copyToClipboard } from '../core/files/clipboard';
import { publish } from '../core/page';
import markup from './in-app-browser.html?markup';
import { elementOf } from './markup';

const REASONS = {
  index: 'To ensure your assessment works correctly without sudden logouts or auto-submits',
  admin: 'To ensure the dashboard works correctly',
};

async function copyLink(): Promise<void> {
  const isCopied = await copyToClipboard(location.href);
  byId('copy-success').hidden = !isCopied;
  byId('copy-failure').hidden = isCopied;
  byId('copy-address').textContent = location.href;
}

/** Covers the page for good; the application goes on beneath it. */
export function warnOfInAppBrowser(pageName: keyof typeof REASONS): void {
  publish({ copyLink });
  const dialog = document.body.appendChild(elementOf<HTMLDialogElement>(markup));
  byId('in-app-reason').textContent = REASONS[pageName];
  document.body.style.overflow = 'hidden';
  dialog.showModal();
}
