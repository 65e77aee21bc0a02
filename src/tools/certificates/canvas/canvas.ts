import { html, render } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { live } from 'lit-html/directives/live.js';
import {
  type CertificatePage,
  FIELD_LABELS,
  SIZES,
  shownText,
  type TextStyle,
} from '../../../domain/tools/certificate';
import { type Box, layOutCertificate } from '../../../domain/tools/certificate-layout';
import { TPL_STYLES, TYPEFACES } from '../../../domain/tools/certificate-templates';
import { byId } from '../../../ui/elements';
import { loadPageToForm, renderPageTabs } from '../form';
import { certificates, currentPage } from '../state';
import { forgetOtherPages, placeApplyWidget } from './apply-to-all';
import { fitTexts } from './fit-texts';
import { hideFloating } from './floating';
import { corners, wreath } from './ornaments';

/** `isLayingOut`: a text that a layout removes loses the focus, but the teacher has not left it. */
export const canvasState = { isLayingOut: false, scale: 1 };

const boxCss = ({ x, y, width, height }: Box) =>
  `left: ${x}px; top: ${y}px; width: ${width}px; height: ${height}px;`;

/** A style as CSS declarations. */
export const textCss = (style: TextStyle): string =>
  Object.entries(style)
    .filter(([, value]) => value)
    .map(([member, value]) =>
      member === 'fontFamily'
        ? `font-family: "${value}", ${TYPEFACES[value]};`
        : `${member.replace(/[A-Z]/, letter => `-${letter.toLowerCase()}`)}: ${value};`,
    )
    .join(' ');

function certificateView(page: CertificatePage) {
  const { width, height } = SIZES[page.size];
  const look = TPL_STYLES[page.template];
  const layout = layOutCertificate(page);
  // The borderless templates are dark, and an ornament in the colour of their rule would be lost.
  const hasFaintRule = !look.border;
  const texts = layout.texts.map(
    ({ key, box, style }) => html`<div class="cm-text" data-key=${key} data-shown=${shownText(page, key)}
      role="textbox" aria-label="${FIELD_LABELS[key]} on the certificate" aria-describedby="cm-keys" contenteditable="true" autocorrect="off" spellcheck="false"
      .style=${boxCss(box) + textCss(style)} .textContent=${shownText(page, key)}></div>`,
  );
  // Texts are made anew, since typing changes their nodes. Logos stay, and so are not decoded at every key.
  return html`<img class="cm-decor" alt="" src=${corners(look.corners, hasFaintRule ? look.soft : look.rule, width, height)} />
    <img class="cm-decor" alt="" src=${wreath(hasFaintRule ? look.recipient : look.rule)} .style=${boxCss(layout.wreath)} />
    ${layout.lines.map(
      ({ box, border = 'none', background = 'none' }) =>
        html`<div class="cm-decor" .style=${`${boxCss(box)} border: ${border}; background: ${background};`}></div>`,
    )}
    ${keyed({}, texts)}
    ${layout.logos.map(
      ({
        slot,
        box,
        picture,
      }) => html`<div class="cm-logo" data-key="logo_${slot}" role="group" aria-label="Logo ${slot + 1} on the certificate"
        aria-describedby="cm-keys" tabindex="0" .style=${live(boxCss(box))}>
        <img src=${picture} alt="Logo ${slot + 1}" />
      </div>`,
    )}`;
}

/** Shows a certificate that is wider than the backdrop in its whole width. Printing and export ignore this. */
export function fitCanvasToBackdrop(): void {
  const fitting = (byId('cm-backdrop').clientWidth - 32) / SIZES[currentPage().size].width;
  canvasState.scale = Math.min(1, fitting);
  byId('cm-sheet').style.setProperty('--scale', String(canvasState.scale));
}

/** Lays the current page out from its record; what was dragged goes back to its place. */
export function cmRebuildCanvas(): void {
  const page = currentPage();
  const { width, height } = SIZES[page.size];
  const { background, text: color } = TPL_STYLES[page.template];
  const canvas = byId('cm-canvas');
  Object.assign(canvas.style, { width: `${width}px`, height: `${height}px`, background, color });
  byId('cm-sheet').style.cssText =
    `--paper-width: ${width}px; --paper-height: ${height}px; --scale: ${canvasState.scale};`;
  document.body.style.page = page.size;

  canvasState.isLayingOut = true;
  render(certificateView(page), canvas);
  canvasState.isLayingOut = false;
  hideFloating('hint');
  fitTexts();
  fitCanvasToBackdrop();
  placeApplyWidget();
}

/** Brings tabs, form and canvas to the page that has become current. */
export function showCurrentPage(): void {
  forgetOtherPages();
  hideFloating('toolbar', 'menu');
  renderPageTabs();
  loadPageToForm(certificates.current);
  cmRebuildCanvas();
}
