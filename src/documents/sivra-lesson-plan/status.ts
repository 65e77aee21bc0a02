/*
 * Shows messages on the page and switches it between idle, generating and done. setStatus records
 * the status in the shared state first, then makes the buttons and panels follow it.
 */
import { byId } from '../../ui/elements';
import { state } from './state';

/** An empty message hides the line. */
export function showLine(id: string, message: string): void {
  byId(id).hidden = !message;
  byId(id).textContent = message;
}

export const showError = (message: string): void => showLine('error-box', message);

export function showExtractStatus(message: string, kind: 'ok' | 'warn' = 'ok'): void {
  byId('extract-status').className = `notice small ${kind === 'ok' ? 'info' : 'warn'}`;
  showLine('extract-status', message);
}

export function setStatus(status: typeof state.status): void {
  state.status = status;
  byId('generate-btn').hidden = status === 'generating';
  byId('generating-btn').hidden = status !== 'generating';
  // A status other than these three would leave all three panels hidden.
  for (const panel of ['idle', 'generating', 'done']) byId(`${panel}-panel`).hidden = panel !== status;
}
