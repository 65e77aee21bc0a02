import { html, type TemplateResult } from 'lit-html';

export const loadingLine = (text: string): TemplateResult =>
  html`<p class="empty-state" role="status"><span class="spinner"></span> ${text}</p>`;

/** Stands where something could not be loaded, so that a failure never looks like "nothing there". */
export const loadFailure = (text: string, retry: () => unknown): TemplateResult => html`
  <div class="card row apart danger">
    <p role="alert">${text}</p>
    <button class="btn" type="button" @click=${() => retry()}>Try Again</button>
  </div>
`;
