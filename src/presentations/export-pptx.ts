/*
 * Turns the open deck into a PowerPoint file and hands it to the browser as a download, reporting
 * progress on the way. The writer is loaded first, a deck that is not yet checked then goes
 * through an AI review, and a copy of the result is written with its pictures. A failed review
 * lets the export go on, while a failure of the writer ends it with a message. The deck is taken
 * from the state once and passed along, because another one may be opened during the waits.
 */
import { download } from '../core/files/download';
import { importWriter, OfflineError } from '../core/files/import-writer';
import { ImportError, importFailure, retryImport } from '../core/retry-import';
import { messageOf } from '../domain/basics/errors';
import { isMap } from '../domain/basics/wire';
import { toText, toTexts } from '../domain/presentations/deck';
import { pptxFileName } from '../domain/presentations/exports';
import { usablePicture } from '../domain/presentations/pictures';
import { whenSeenFor } from '../ui/when-seen';
import { askServer, engineFields, workersFields } from './engines/requests';
import { saveLateWork } from './saved/save-deck';
import {
  getSelectedTemplate,
  type OpenDeck,
  picturesOf,
  REMARKS_LISTED,
  render,
  showFailure,
  shownCheck,
  state,
} from './state';

const CHECK_LIMIT_MS = 180_000;
const DONE_MS = 3500;
const PPTX_TYPE = 'application/vnd.openxmlformats-officedocument.presentationml.presentation';

/**
 * One scale serves the whole export: the check ends at 18, the slides run from 20 to below 80,
 * compiling stands at 90.
 */
function report(percent: number, text: string): void {
  state.exportProgress = { percent, text };
  render();
}

/**
 * Leaves isChecked unset, so the next export of this deck asks for the check again.
 */
function skipCheck(
  deck: OpenDeck,
  error: string,
  text = 'AI quality check skipped (continuing with original)...',
): void {
  state.qualityCheckResult = { deck, fixesApplied: [], changedSlides: 0, skipped: true, error };
  report(18, text);
}

/** Whatever goes wrong here, the export goes on with the deck as it is. */
async function checkQuality(deck: OpenDeck): Promise<void> {
  const { presentationData } = deck;
  state.qualityCheckResult = null;
  try {
    report(2, 'AI quality check: Preparing presentation data...');
    const { prepareQualityCheck } = await retryImport(() => import('../domain/presentations/quality-check'));
    const { presentation, mergeFixes } = prepareQualityCheck(presentationData);
    report(5, 'AI quality check: Sending to Gemini for review...');
    const body = { presentation, ...engineFields(), ...workersFields() };
    const { reply } = await askServer('ppt-quality-check', body, CHECK_LIMIT_MS);
    if (reply.qualityCheckSkipped === true) {
      skipCheck(deck, toText(reply.qualityCheckError) || 'Unknown reason');
    } else if (reply.success === true && isMap(reply.presentation)) {
      const fixesApplied = toTexts(reply.fixesApplied);
      report(15, `AI quality check: Applying ${fixesApplied.length} fixes...`);
      const changedSlides = mergeFixes(reply.presentation);
      // 0 is a good result here and means that the check changed no slide. Only undefined stands
      // for a reply that does not fit, so a plain truth test would be wrong.
      if (changedSlides === undefined)
        return skipCheck(deck, 'its reply has other slides than this presentation.');
      presentationData.isChecked = true;
      // Not awaited, so that a slow store does not hold up the file.
      void saveLateWork(deck);
      state.qualityCheckResult = {
        deck,
        fixesApplied,
        changedSlides,
        provider: toText(reply.usedProvider) || 'unknown',
      };
      report(18, `AI quality check complete: ${changedSlides} slides changed`);
    } else
      skipCheck(deck, toText(reply.error) || 'Unknown error', 'AI quality check unavailable (continuing)...');
  } catch (error) {
    console.warn('Quality check failed, continuing with original presentation:', messageOf(error));
    skipCheck(deck, messageOf(error), 'AI quality check failed (continuing with original)...');
  }
}

function clearProgress(): void {
  Object.assign(state, { exportProgress: null, qualityCheckResult: null });
  render();
}

function endExport(deck: OpenDeck): void {
  state.isExporting = false;
  // An export begun meanwhile may have put its own deck here, which has to stay.
  if (state.exportedDeck === deck) state.exportedDeck = null;
}

/** Writes the deck that is open at the press, also when another one is opened meanwhile. */
export async function generatePPTX(): Promise<void> {
  const { deck } = state;
  if (!deck?.presentationData.slides.length) return;
  const { presentationData, session } = deck;
  const template = getSelectedTemplate(deck);
  Object.assign(state, { isExporting: true, exportedDeck: deck, errorMsg: '' });
  report(0, 'Initializing PowerPoint...');
  try {
    // Loaded before the check, so that a writer which cannot be fetched is reported without first
    // waiting for the AI.
    const { writePptx } = await importWriter(() => import('./pptx/write-pptx'), { silent: true });
    if (!presentationData.isChecked) await checkQuality(deck);

    // Copied after the check, so the file has the corrections and the edits made during that wait,
    // while edits made during the writing cannot reach it halfway.
    const presentation = structuredClone(presentationData);
    const pictures = presentationData.slides.map(picturesOf).map(({ visual, background }) => ({
      visual: usablePicture(visual),
      background: usablePicture(background),
    }));
    const count = pictures.length;
    const file = await writePptx({ presentation, session, template, pictures }, done => {
      // With 14 slides, slide 7 reads 20 + 60 * 7 / 14 = 50%. The last slide goes straight to the
      // compiling step.
      if (done < count)
        report(Math.round(20 + (60 * done) / count), `Rendering slide ${done} of ${count}...`);
      else report(90, 'Compiling PowerPoint file...');
    });
    download(file, pptxFileName(presentation, session), PPTX_TYPE);
  } catch (error) {
    console.error('❌ PPTX export failed:', error);
    // Ends the export before the redraw in clearProgress, which would otherwise still show it as
    // running.
    endExport(deck);
    clearProgress();
    if (error instanceof OfflineError) return showFailure(error.message);
    return showFailure(
      error instanceof ImportError
        ? importFailure(
            error,
            'PowerPoint template writer is still loading. Please click download again shortly.',
          )
        : `An error occurred while compiling the slides: ${messageOf(error) || 'Unknown error'}`,
    );
  }
  endExport(deck);
  report(100, 'Done!');
  // report makes a new object each time, so identity tells this line from that of a later export.
  const done = state.exportProgress;
  // Remarks lengthen the stay of the last line: two of them give 3500 * 3 = 10,500 ms, and those
  // beyond REMARKS_LISTED add nothing.
  const remarks = shownCheck()?.fixesApplied.length ?? 0;
  // A later export's progress stays.
  whenSeenFor(DONE_MS * (1 + Math.min(remarks, REMARKS_LISTED)), () => {
    if (state.exportProgress === done) clearProgress();
  });
}
