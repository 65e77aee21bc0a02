import { render, type TemplateResult } from 'lit-html';
import { lendStyles } from './lend-styles';
import { showPrintTitle } from './print-title';

/** Such a window is in quirks mode, where tables inherit no type. */
const BASE =
  'table { font: inherit; color: inherit; } html { print-color-adjust: exact; -webkit-print-color-adjust: exact; }';

/** What an empty window's document needs before anything is drawn there. */
export function prepareDocument(target: Document, css: string): void {
  target.documentElement.lang = 'en';
  const viewport = { name: 'viewport', content: 'width=device-width, initial-scale=1' };
  target.head.append(Object.assign(target.createElement('meta'), viewport));
  // There, too, no phone should make links of dates and LRNs.
  for (const meta of document.querySelectorAll('meta[name=format-detection], meta[name=chrome]'))
    target.head.append(meta.cloneNode());
  lendStyles(target, css);
}

/**
 * Opens an empty window styled by `css` (import it with `?inline`). Call it in the press itself, before any
 * `await`, or the browser blocks it; it then answers null.
 */
export function openPrintWindow(title: string, css: string) {
  const opened = window.open('', '_blank');
  if (!opened) return null;
  const { document: target } = opened;
  showPrintTitle(target, title);
  prepareDocument(target, BASE + css);
  return {
    window: opened,
    /** Draws into the window's body; `@click` handlers work. */
    show: (content: TemplateResult): void => void render(content, target.body),
    /** Opens the print dialog once pictures and typefaces are there. */
    async print() {
      await Promise.allSettled([...target.images].map(image => image.decode()));
      await target.fonts.ready;
      if (opened.closed) return;
      opened.focus();
      opened.print();
    },
  };
}

export type PrintWindow = NonNullable<ReturnType<typeof openPrintWindow>>;
