import { html, type TemplateResult } from 'lit-html';

export const loadingLine = (text: string): TemplateResult =>
  html`<p class="empty-state" role="status"><span class="spinner"></span> ${text}</p>`;
