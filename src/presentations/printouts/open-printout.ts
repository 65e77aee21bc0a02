/*
 * Handles the export commands for the open deck. The three printouts share one path: open a
 * window, load the rendering module on demand, then let it fill the window. The Markdown outline
 * needs no window and is downloaded directly. Without an open deck, nothing is exported.
 */
import { download } from '../../core/files/download';
import { retryImport } from '../../core/retry-import';
import { messageOf } from '../../domain/basics/errors';
import { isWorksheetSlide } from '../../domain/presentations/deck';
import { markdownOutline, outlineFileName } from '../../domain/presentations/exports';
import { openPrintWindow } from '../../ui/print/print-window';
import { getSelectedTemplate, openSlides, showFailure, state } from '../state';

const PRINTOUTS = {
  handout: { title: 'Handout', refusal: 'Please allow popups to export the handout.' },
  worksheet: { title: 'Student Worksheet', refusal: 'Please allow popups to export the worksheet.' },
  script: { title: 'Teacher Script', refusal: 'Please allow popups to export the teacher script.' },
};

async function openPrintout(kind: keyof typeof PRINTOUTS): Promise<void> {
  // Taken once, so the printout stays with this deck even if another is opened during the import.
  const { deck } = state;
  if (!deck) return;
  const { title, refusal } = PRINTOUTS[kind];
  // The window opens in the press itself; its content is fetched afterwards.
  const target = openPrintWindow(`${deck.presentationData.topic} - ${title}`, '');
  if (!target) return showFailure(refusal);
  try {
    const { showPrintout } = await retryImport(() => import('./printouts'));
    // The window may have been closed while the module was loading.
    if (!target.window.closed) showPrintout(target, kind, deck, getSelectedTemplate(deck));
  } catch (error) {
    // Otherwise an empty window would stay in front of the message.
    target.window.close();
    showFailure(messageOf(error));
  }
}

export const exportHandoutPDF = (): Promise<void> => openPrintout('handout');
export const exportTeacherScript = (): Promise<void> => openPrintout('script');

export async function exportWorksheet(): Promise<void> {
  // Checked before any window opens, so a deck without suitable slides gets a message and no empty
  // page.
  if (openSlides().some(isWorksheetSlide)) await openPrintout('worksheet');
  else if (state.deck) showFailure('No activity or assessment slides found to export as a worksheet.');
}

export function exportMarkdown(): void {
  if (!state.deck) return;
  const { presentationData, session } = state.deck;
  download(
    markdownOutline(presentationData, session),
    outlineFileName(presentationData, session),
    'text/markdown',
  );
}
