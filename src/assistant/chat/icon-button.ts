/*
 * Draws an icon-only button whose label serves as both its tooltip and its accessible name.
 */
import { html, type TemplateResult } from 'lit-html';

export const iconButton = (
  label: string,
  icon: TemplateResult,
  press: () => void,
  className = '',
): TemplateResult =>
  html`<button class="btn btn-quiet btn-icon ${className}" type="button" title=${label} aria-label=${label}
    @click=${press}>${icon}</button>`;
