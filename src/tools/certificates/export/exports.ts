import type { jsPDF } from 'jspdf';
import { delay } from '../../../core/delay';
import { download } from '../../../core/files/download';
import { importWriter } from '../../../core/files/import-writer';
import { retryImport } from '../../../core/retry-import';
import { SIZES } from '../../../domain/tools/certificate';
import { byId } from '../../../ui/elements';
import { showBanner } from '../../../ui/messages';
import { elementToCanvas, fetchRenderer } from '../../../ui/print/picture';
import { cmRebuildCanvas } from '../canvas/canvas';
import { fitTexts, hasClippedText } from '../canvas/fit-texts';
import { loadTypefaces } from '../canvas/typefaces';
import { loadPageToForm } from '../form';
import { markExported } from '../history';
import { cmSwitchPage } from '../page-actions';
import { certificates } from '../state';

/** Lets the progress be painted, and the typefaces of a page begin to load. */
const PAUSE_MS = 100;
const SCALE = 2;

const importPdfWriter = () => import('./pdf-file');

export const fetchPdfWriter = (): Promise<unknown> =>
  Promise.all([retryImport(importPdfWriter, { silent: true }), fetchRenderer()]);

const fileName = (extension: string) => `certificates-${certificates.pages.length}-pages.${extension}`;

function showProgress(share: number, text: string): void {
  byId('cm-progress-bar').style.width = `${share * 100}%`;
  byId('cm-progress-text').textContent = text;
}

/** The export walks the pages through the canvas; an edit meanwhile would land on the wrong one. */
function setExporting(isExporting: boolean): void {
  certificates.isExporting = isExporting;
  const overlay = byId('cm-progress');
  overlay.hidden = !isExporting;
  for (const part of document.body.children) part.toggleAttribute('inert', isExporting && part !== overlay);
  showProgress(0, '');
}

/** Unlike switching pages, this keeps an open offer to apply a change to all. */
function layOutPage(index: number): void {
  certificates.current = index;
  loadPageToForm(index);
  cmRebuildCanvas();
}

async function canvasAsPicture(): Promise<HTMLCanvasElement> {
  const canvas = byId('cm-canvas');
  await document.fonts.ready;
  fitTexts();
  const picture = document.createElement('canvas');
  picture.width = SCALE * canvas.offsetWidth;
  picture.height = SCALE * canvas.offsetHeight;
  // The renderer puts each word where the page has it. Drawn with hinted letters, the words would run together.
  picture.getContext('2d', { willReadFrequently: true })!.textRendering = 'geometricPrecision';
  return elementToCanvas(canvas, {
    canvas: picture,
    scale: SCALE,
    useCORS: true,
    backgroundColor: null,
    // The renderer copies the page for every picture; it needs nothing but the canvas.
    ignoreElements: node => node !== document.head && !node.contains(canvas) && !canvas.contains(node),
    // Outside the backdrop it is neither scaled nor cut off.
    onclone: (copy, copied) => copy.body.replaceChildren(copied),
  });
}

/** `clipped` holds the numbers of the pages on which a text is too long even when set small. */
async function writePdf(): Promise<{ file: Blob; clipped: number[] }> {
  const { addPicturePage } = await importWriter(importPdfWriter);
  await loadTypefaces();
  const { pages } = certificates;
  let pdf: jsPDF | undefined;
  const clipped: number[] = [];
  const preparePage = (index: number) => {
    showProgress((index + 1) / pages.length, `Rendering page ${index + 1} of ${pages.length}...`);
    layOutPage(index);
    return delay(PAUSE_MS);
  };
  let pause = preparePage(0);
  for (const [index, { size }] of pages.entries()) {
    await pause;
    const picture = await canvasAsPicture();
    if (hasClippedText()) clipped.push(index + 1);
    // The next page's pause passes while this one is compressed.
    if (index + 1 < pages.length) pause = preparePage(index + 1);
    pdf = await addPicturePage(pdf, picture, SIZES[size]);
    // Frees its 14 MB now; phones limit the memory of all canvases together.
    picture.width = picture.height = 0;
  }
  showProgress(1, 'Saving PDF...');
  return { file: pdf!.output('blob'), clipped };
}

/** Nobody reads forty pages through before printing them. */
function warnOfFlaws(clippedPages: number[]): void {
  const flaws = [
    clippedPages.length > 0 &&
      `A text is cut off on page ${clippedPages.join(', ')}. Shorten it and export again.`,
    [...document.fonts].some(({ status }) => status === 'error') &&
      'A typeface could not be loaded, so the PDF may show a plainer one. Check your connection and export again.',
  ].filter(Boolean);
  if (flaws.length) showBanner(flaws.join(' '), 'warning', 12_000);
}

/** Nobody notices one "Student Name" among forty certificates before they are printed. */
function mayExport(): boolean {
  const nameless = certificates.pages.flatMap(({ name }, index) => (name.trim() ? [] : [index]));
  if (!nameless.length) return true;
  const numbers = nameless.map(index => index + 1).join(', ');
  if (confirm(`No recipient name on page ${numbers}: it will read "Student Name". Export anyway?`))
    return true;
  cmSwitchPage(nameless[0]);
  byId('cm-name').focus();
  return false;
}

export async function cmExportPDF(): Promise<void> {
  if (certificates.isExporting || !mayExport()) return;
  const { current, pages } = certificates;
  byId('cm-progress-title').textContent = `Exporting ${pages.length} page(s) to PDF...`;
  setExporting(true);
  try {
    const { file, clipped } = await writePdf();
    download(file, fileName('pdf'), 'application/pdf');
    markExported();
    warnOfFlaws(clipped);
  } finally {
    layOutPage(current);
    setExporting(false);
    byId('cm-export-pdf').focus({ preventScroll: true });
  }
}

export async function cmExportDOCX(): Promise<void> {
  if (!mayExport()) return;
  const { certificatesAsWord } = await importWriter(() => import('./word-file'));
  const name = fileName('docx');
  const file = await certificatesAsWord(certificates.pages);
  // This file holds neither templates nor logos, so the work still is in no file.
  download(file, name, file.type);
}
