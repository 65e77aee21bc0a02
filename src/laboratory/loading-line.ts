import { html, type TemplateResult } from 'lit-html';
import { PageUpdatedError } from '../core/retry-import';

export const loadingLine = (text: string): TemplateResult =>
  html`<p class="empty-state" role="status"><span class="spinner"></span> ${text}</p>`;

/** Stands where something could not be loaded, so that a failure never looks like "nothing there". */
export const loadFailure = (text: string, retry: () => unknown): TemplateResult => html`
  <div class="card row apart danger">
    <p role="alert">${text}</p>
    <button class="btn" type="button" @click=${() => retry()}>Try Again</button>
  </div>
`;

const NEEDS_RELOAD = html`<p class="empty-state">This part can be shown once the page is reloaded.</p>`;

/** The same for code that did not come. Where only a reload helps, the page's own notice offers it. */
export const importFailureLine = (error: unknown, text: string, retry: () => unknown): TemplateResult =>
  error instanceof PageUpdatedError ? NEEDS_RELOAD : loadFailure(text, retry);
