/*
 * Puts messages and progress on the weekly page. The status is kept in the shared state, and
 * setStatus is where the buttons and panels are brought in line with it.
 */
import { element } from '../elements';
import { state } from './state';

/** An empty message hides the line. */
export function showLine(id: string, message: string): void {
  element(id).hidden = !message;
  element(id).textContent = message;
}

export const showError = (message: string): void => showLine('error-box', message);

export function showExtractStatus(message: string, kind: 'ok' | 'warn' = 'ok'): void {
  // The class is replaced as a whole, so a class added elsewhere to this element is lost.
  element('extract-status').className = `notice small ${kind === 'ok' ? 'info' : 'warn'}`;
  showLine('extract-status', message);
}

export function setStatus(status: typeof state.status): void {
  state.status = status;
  element('generate-btn').hidden = status === 'generating';
  element('generating-btn').hidden = status !== 'generating';
  for (const panel of ['idle', 'generating', 'done']) element(`${panel}-panel`).hidden = panel !== status;
}
