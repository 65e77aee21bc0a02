import { nothing, render, type TemplateResult } from 'lit-html';
import { whenSeenFor } from './when-seen';

/** A message in a form's own error box. Text is shown as text; a panel with links comes as a template. */
export function showError(elementId: string, message: string | TemplateResult): void {
  const box = document.getElementById(elementId);
  if (!box) {
    console.warn(`⚠️ No place for the message "${elementId}"`);
    return;
  }
  box.classList.remove('show');
  box.setAttribute('role', 'alert');
  render(message || nothing, box);
  if (!message) return;
  setTimeout(() => box.classList.add('show'), 10);
  const block = innerWidth <= 768 ? 'center' : 'nearest';
  setTimeout(() => box.scrollIntoView({ behavior: 'smooth', block }), 100);
}

export type ToastType = 'success' | 'warning' | 'error' | 'info';

/** Screen readers tell an alert wherever it appears, and other news only in a region that was there before. */
function addMessage(className: string, message: string | TemplateResult, urgent: boolean): HTMLElement {
  const element = document.createElement('div');
  element.className = className;
  if (urgent) element.setAttribute('role', 'alert');
  render(message, element);
  ((!urgent && document.getElementById('toasts')) || document.body).append(element);
  return element;
}

export function fadeOutAfter(ms: number, element: HTMLElement): void {
  whenSeenFor(ms, () => {
    element.classList.add('leaving');
    setTimeout(() => element.remove(), 300);
  });
}

let toast: HTMLElement | undefined;

/** The one transient message of the page. */
export function showToastNotification(
  message: string | TemplateResult,
  type: ToastType = 'info',
  id = 'ovrana-toast-notification',
  forMs = 4000,
): void {
  toast?.remove();
  toast = addMessage(`toast toast-${type}`, message, type === 'error' || type === 'warning');
  toast.id = id;
  fadeOutAfter(forMs, toast);
}

/** A message at the top of the window, above everything. */
export function showBanner(message: string | TemplateResult, type: ToastType, forMs: number): HTMLElement {
  const banner = addMessage(`banner toast-${type}`, message, true);
  fadeOutAfter(forMs, banner);
  return banner;
}
