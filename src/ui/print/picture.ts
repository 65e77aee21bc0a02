import type { Options } from 'html2canvas-pro';
import { retryImport } from '../../core/retry-import';
import { lendStyles, pageStyles } from './lend-styles';

/** The renderer writes an SVG's `style` attribute back after reading it, which the policy counts as a violation. */
function allowStyleAttribute(svg: SVGElement): void {
  const setAttribute = svg.setAttribute.bind(svg);
  svg.setAttribute = (name, value) => {
    if (name === 'style') svg.style.cssText = value;
    else setAttribute(name, value);
  };
}

const importRenderer = () => import('html2canvas-pro');

/** For a page that would lose its work if a new release took this file away before it is needed. */
export const fetchRenderer = (): Promise<unknown> => retryImport(importRenderer, { silent: true });

/**
 * Draws an element on a canvas; `y` and `height` give a stretch of it. The renderer works on a copy of the whole
 * page in a frame. A page that calls this belongs in `RENDERER_PAGES` of `build/head-script.ts`.
 */
export async function elementToCanvas(
  element: HTMLElement,
  options: Partial<Options> = {},
): Promise<HTMLCanvasElement> {
  const { default: html2canvas } = await retryImport(importRenderer);
  await document.fonts.ready;
  const css = pageStyles();
  return html2canvas(element, {
    logging: false,
    ...options,
    // The policy refuses the copies of style elements; the frame gets their rules by `lendStyles`.
    ignoreElements: node =>
      node.matches('style, link, meta, script') || Boolean(options.ignoreElements?.(node)),
    async onclone(copy, copied) {
      lendStyles(copy, css);
      // The colours of a contrast theme are for this screen only.
      copied.style.setProperty('forced-color-adjust', 'none');
      copied.querySelectorAll('svg').forEach(allowStyleAttribute);
      await options.onclone?.(copy, copied);
      // Typefaces begin to load with the first layout. For one that the page has already, WebKit resolves
      // `fonts.ready` at once and calls it failed; `load` waits for it.
      copied.getBoundingClientRect();
      const used = [...copy.fonts].filter(({ status }) => status !== 'unloaded');
      await Promise.allSettled(used.map(typeface => typeface.load()));
      await copy.fonts.ready;
    },
  });
}
