import xmark from 'icon:xmark';
import { html, type TemplateResult } from 'lit-html';

/** The heading that `drawDialog` names its dialog by, and the control that closes it. */
export const dialogHeader = (id: string, title: string, close: () => void): TemplateResult => html`
  <div class="modal-header">
    <h2 id="${id}-title">${title}</h2>
    <button class="btn btn-quiet btn-icon" type="button" data-close aria-label="Close" @click=${() => close()}>${xmark}</button>
  </div>`;
