/*
 * Turns the exemplar on the screen into a Word download and tells the teacher what to expect of
 * the file. exportToWord calls writeEdit first, checks that there is data and a rendered document,
 * and runs downloadWordFile under whileLoading. That function works on a clean copy, not on the
 * page itself, and answers which kind of file it made, on which the closing message depends.
 */
import { download } from '../../../core/files/download';
import { importWriter } from '../../../core/files/import-writer';
import { messageOf } from '../../../domain/basics/errors';
import { exemplarNames } from '../../../domain/documents/exemplar';
import { markupOf } from '../preview/copy';
import { writeEdit } from '../preview/editing';
import { documentRoot } from '../preview/preview';
import { state } from '../state';
import { showStatusMessage, whileLoading } from '../status';
import { cleanCopy } from './clean-copy';
import { renderExemplarToPageImages } from './page-images';
import { wordHtml } from './word-html';

/**
 * The best file that this browser can make: page pictures, else the markup inside a package, else the markup
 * alone.
 */
async function downloadWordFile(
  root: HTMLElement,
  exemplar: unknown,
): Promise<'pictures' | 'package' | 'markup'> {
  const { title, fileName } = exemplarNames(exemplar);
  const copy = await cleanCopy(root);
  // A function, since only the two fallbacks need the markup.
  const markup = () => wordHtml(title, markupOf(copy));
  // A writer that can't be loaded becomes null, which leads to the one format that needs no
  // package.
  const packages = await importWriter(() => import('./packages'), { silent: true }).catch(() => null);
  if (!packages) {
    // A name that ends in .docx loses its x and ends in .doc, since the content is plain HTML and
    // not a zip package.
    download(markup(), fileName.replace(/x$/, ''), 'application/msword;charset=utf-8');
    return 'markup';
  }
  // Drawing, packing and downloading share this try, so a failure in any of them leads to the
  // packaged markup.
  try {
    const pages = await renderExemplarToPageImages(copy, (page, count) =>
      showStatusMessage(`Preparing the Word file: page ${page} of ${count}...`, 'busy'),
    );
    download(await packages.buildImageBasedDocx(pages), fileName, packages.DOCX_TYPE);
    return 'pictures';
  } catch (error) {
    console.warn('⚠️ The pages could not be drawn; exporting the markup instead', error);
    download(await packages.buildChunkDocx(markup()), fileName, packages.DOCX_TYPE);
    return 'package';
  }
}

export async function exportToWord(): Promise<void> {
  // Safari leaves the focus in the cell when a button is pressed.
  writeEdit();
  const root = documentRoot();
  if (!state.currentExemplarData) return alert('No lesson exemplar data available to export.');
  if (!root) return alert('No rendered exemplar found.');
  try {
    const write = () => downloadWordFile(root, state.currentExemplarData);
    // whileLoading hides the status line when it settles, so the message about the result has to
    // come after it.
    const kind = await whileLoading('export-word-btn', 'Preparing the Word file...', write, 'Exporting...');
    if (kind === 'pictures') {
      showStatusMessage('Word (.docx) downloaded with exact template design (page images).', 'success');
    } else if (kind === 'package') {
      // LibreOffice and the viewers of phones show an empty page.
      showStatusMessage(
        'This file opens in Microsoft Word only. For other programs, use "Print / PDF".',
        'warning',
      );
    }
  } catch (error) {
    alert(`Failed to export Word document: ${messageOf(error)}`);
  }
}
