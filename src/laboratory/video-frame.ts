/*
 * Builds a lit-html template for an embedded player, with the address and title bound as
 * attributes.
 */
import { html, type TemplateResult } from 'lit-html';

export const videoFrame = (address: string, title: string): TemplateResult => html`
  <iframe
    src=${address}
    title=${title}
    allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture"
    allowfullscreen
  ></iframe>
`;
