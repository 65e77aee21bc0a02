import './quota-dialog.css';
import { publish } from '../../core/page';
import { AI_PRICING_URL } from '../../core/settings';
import { hideDialog, showDialog } from './dialog';

declare module '../../core/page' {
  interface PageOperations {
    /** only on a page that carries the dialog */
    showQuotaModal?: typeof showQuotaModal;
  }
}

const dialog = () => document.getElementById('ovr-quota-modal');

/** The teacher's Gemini quota ran out and the server's own engine made the result. Only generator pages carry it. */
export function showQuotaModal(): void {
  const element = dialog();
  if (!element || element.classList.contains('active')) return;
  if (AI_PRICING_URL) document.getElementById('ovr-quota-pricing')?.setAttribute('href', AI_PRICING_URL);
  showDialog(element);
}

function closeQuotaModal(): void {
  if (dialog()?.classList.contains('active')) hideDialog(dialog());
}

publish({ showQuotaModal, closeQuotaModal });
