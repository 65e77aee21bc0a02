/*
 * Turns the lesson form into a finished exemplar, or rewrites one section of the exemplar on the
 * screen. Both ways raise the shared generating flag before their first wait, send a request,
 * check the reply and end in `showResult`, which draws, saves and announces it. The flag is
 * lowered in a `finally` block, so a failure cannot leave the page locked. A failed generation
 * turns back to the form, while a failed section leaves the held exemplar in the preview.
 */
import { page } from '../../core/page';
import { serverNow } from '../../core/platform-time';
import { needsQuotaDialog, withAdvice } from '../../domain/ai-advice';
import { lessonFieldValue, schoolYearOf } from '../../domain/basics/dates';
import { messageOf } from '../../domain/basics/errors';
import {
  emptySections,
  hasSections,
  SECTION_LABELS,
  type SectionKey,
  withNewSection,
  withRequestedLesson,
} from '../../domain/documents/exemplar';
import { isSameButForTypos } from '../../domain/documents/typos';
import { type Fields, fromReply, recordOf, textOf } from '../../domain/documents/values';
import { showQuotaModal } from '../../ui/dialogs/quota-dialog';
import { field } from '../../ui/elements';
import { restoreLostFocus } from '../../ui/keep-focus';
import { useApiKey } from './form/api-key';
import { askAboutOldFiles, noteRead } from './form/attached-files';
import { chooseEngine, chooseGroq } from './form/engine';
import {
  buildExemplarPayload,
  type ExemplarRequest,
  getSubjectValue,
  unreadNotice,
  validateForm,
} from './form/form';
import { imagesRead } from './form/intake';
import { clearAutofilled } from './form/unpack';
import { markEditableCells } from './preview/editing';
import { keepFocusInPreview, renderExemplarTable, turnBackToForm, turnToPreview } from './preview/preview';
import { completePreviewProgress, startPreviewProgress, stopPreviewProgress } from './preview/progress';
import { askForExemplar } from './request';
import { isSameLesson, mayReplaceExemplar, saveToStorage } from './saved-exemplars';
import { state } from './state';
import { showStatusMessage, whileLoading } from './status';

const GENERATION_FAILED = 'Failed to generate exemplar.';
const REGENERATION_FAILED = 'Failed to regenerate section.';

/** One request at a time, also when an exemplar is loaded from the history meanwhile. */
function setGenerating(isGenerating: boolean): void {
  state.isGenerating = isGenerating;
  field('regen-s3-btn').disabled = isGenerating;
  field('regen-s4-btn').disabled = isGenerating;
  markEditableCells();
}

/** Names the pictures that were sent in vain: only Gemini looks at them. */
const unseenNotice = ({ provider, images }: ExemplarRequest, isQuotaHit = false): string =>
  images.length && (provider !== 'gemini' || isQuotaHit)
    ? `Made without looking at ${images.map(({ filename }) => `"${filename}"`).join(', ')}.`
    : '';

/**
 * Both ways of making an exemplar end here. An empty string from `saveToStorage` means that it was
 * stored, and empty or false warnings drop out with it. One notice left over is enough to replace
 * the success text and to turn the message into a warning; several are joined into one line.
 */
function showResult(
  exemplar: Fields,
  request: ExemplarRequest,
  warnings: (string | false)[],
  success: string,
): void {
  renderExemplarTable(exemplar);
  const notices = [saveToStorage(exemplar, request), ...warnings].filter(Boolean);
  turnToPreview();
  showStatusMessage(notices.join(' ') || success, notices.length ? 'warning' : 'success');
}

function reportFailure(error: unknown, { provider }: ExemplarRequest): void {
  // The dialog needs both the shared key helper on the page and an error that counts as a quota
  // failure for this provider. Any other failure goes on to the status line and the alert.
  if (page.SharedApiKey && needsQuotaDialog(error, provider)) {
    page.SharedApiKey.handleQuotaExceeded({
      toolName: 'MATATAG Lesson Exemplar Generator',
      provider,
      failure: error,
      onUseWorkers: () => chooseEngine('workers-ai'),
      onUseGroq: chooseGroq,
      // A new key is of use only to Gemini, so the engine is switched along with it. A retry runs
      // `handleGenerate` from the top: it reads the form and the engine anew, and does nothing
      // while the failed run still holds the flag.
      onKeyUpdated(key) {
        useApiKey(key);
        chooseEngine('gemini');
      },
      onRetry: handleGenerate,
    });
    return;
  }
  const message = `Error: ${withAdvice(error)}`;
  showStatusMessage(message, 'error');
  alert(message);
}

export async function handleGenerate(): Promise<void> {
  // The order matters: a second click during a run ends at the flag, and the question about
  // replacing an unsaved exemplar comes only once the form is valid.
  if (state.isGenerating || !validateForm() || !mayReplaceExemplar()) return;
  // On some phones the field that was typed in last keeps the focus, and reports no change.
  clearAutofilled();
  askAboutOldFiles(getSubjectValue());
  // The request is built before the first wait, so it describes the lesson as it was when the
  // button was pressed. Only its images are taken again later.
  const request = buildExemplarPayload();
  const unreadFiles = unreadNotice();
  setGenerating(true);
  startPreviewProgress(request);
  try {
    // Pictures may still be loading when the button is pressed. The payload is therefore built a
    // second time after the wait, and just its images are copied over. Since the wait stands
    // inside the `try`, a rejection here also ends the progress display and clears the flag.
    await imagesRead;
    request.images = buildExemplarPayload().images;
    noteRead(request.subject);
    const reply = await whileLoading(
      'generate-btn',
      'Synthesizing DepEd Standards & Unpacking Competency...',
      () => askForExemplar('lesson-exemplar-generate', request, GENERATION_FAILED),
    );
    // The exemplar may come under its own key or be the reply itself.
    const newExemplar = recordOf(fromReply(reply.exemplar || reply));
    // Throwing here keeps a reply without sections from being drawn over the exemplar on the
    // screen and from entering the history.
    if (!hasSections(newExemplar)) throw new Error(GENERATION_FAILED);
    // A name may have been typed while the exemplar was written.
    const form = buildExemplarPayload();
    // The school year is reckoned from the server's time, not from the device's clock.
    const schoolYear = schoolYearOf(lessonFieldValue(new Date(serverNow())));
    // The present form counts only while it is still about the same lesson. If the teacher has
    // moved on from week 2 to week 3 during the wait, `isSameLesson` fails and the fields of the
    // request are used, so the next lesson's details stay out of this document.
    const exemplar = withRequestedLesson(
      newExemplar,
      isSameLesson(request, form) ? form : request,
      schoolYear,
    );
    await completePreviewProgress();
    const isQuotaHit = reply.gemini_quota_hit === true;
    // One empty section gives its label alone, two give "X and Y", and none gives an empty string,
    // which drops the warning below.
    const emptyLabels = emptySections(exemplar).join(' and ');
    const warnings = [
      unreadFiles,
      unseenNotice(request, isQuotaHit),
      emptyLabels && `${emptyLabels} came back empty. Regenerate what is missing.`,
      isQuotaHit
        ? '⚠️ Gemini free tier limit reached. Result generated by Workers AI.'
        : textOf(reply.warning),
    ];
    // The history gets `request`, not the present form: what is saved beside the document is what
    // it was made from, even if the form has changed meanwhile.
    showResult(exemplar, request, warnings, '16-Page Official DepEd MATATAG Lesson Exemplar generated!');
    keepFocusInPreview();
    if (isQuotaHit) showQuotaModal();
  } catch (error) {
    // The form is back in view before the failure is reported, because `alert` halts the page
    // until it is closed.
    stopPreviewProgress();
    turnBackToForm();
    keepFocusInPreview();
    reportFailure(error, request);
  } finally {
    setGenerating(false);
  }
}

/**
 * The request for a new section of the exemplar on the screen. Where the form is about the next lesson by now, the
 * fields count that the exemplar was made from.
 */
function requestForHeld(): ExemplarRequest {
  const request = buildExemplarPayload();
  const { madeFrom } = state;
  // A small typing difference does not count as another lesson. Without `madeFrom` each field
  // counts as other, but then the last line returns the form's request anyway.
  const isOther = (name: 'gradeLevel' | 'subject' | 'topic' | 'competency') =>
    !madeFrom || !isSameButForTypos(request[name], madeFrom[name]);
  // A topic or a competency that was only reworded is meant for this exemplar.
  const isNextLesson =
    isOther('gradeLevel') ||
    isOther('subject') ||
    (isOther('topic') && (isOther('competency') || !request.competency.trim()));
  // The spread order decides: the lesson fields of `madeFrom` override the form's, while the rest,
  // such as provider and images, stays as the form has it. `quarter` is set by hand because
  // `madeFrom` holds only `term`. With grade and subject unchanged, a new topic with the old
  // competency keeps the form's request; a new topic with a blank or different competency switches
  // to `madeFrom`.
  return madeFrom && isNextLesson ? { ...request, ...madeFrom, quarter: madeFrom.term } : request;
}

export async function regenerateSection(section: SectionKey): Promise<void> {
  if (state.isGenerating) return;
  if (!state.currentExemplarData) {
    return showStatusMessage('Generate an exemplar first, then you can regenerate a section.', 'error');
  }
  const heldExemplar = recordOf(state.currentExemplarData);
  const label = SECTION_LABELS[section];
  const request = requestForHeld();
  const unreadFiles = unreadNotice();
  // Remembered before `setGenerating` disables the regenerate buttons, since a disabled button can
  // lose the focus.
  const pressed = document.activeElement as HTMLElement | null;
  setGenerating(true);
  try {
    // `section` names the part to write, not the class as in the form. The exemplar's `meta` has that.
    const body = { ...request, exemplar: heldExemplar, section };
    const reply = await whileLoading('generate-btn', `Regenerating ${label} with fresh content...`, () =>
      askForExemplar('lesson-exemplar-regenerate-section', body, REGENERATION_FAILED),
    );
    // Nothing else is taken from the reply: models return the other sections shortened, or not at all.
    const renewed = withNewSection(heldExemplar, recordOf(fromReply(reply.exemplar || reply)), section);
    // Without a usable section the held exemplar stays on the screen and in the history as it was.
    if (!renewed) throw new Error(REGENERATION_FAILED);
    const warnings = [
      unreadFiles,
      unseenNotice(request),
      renewed.isPartial && `${label} came back incomplete. What was missing keeps its earlier text.`,
      textOf(reply.warning),
    ];
    const success = `${label} regenerated with fresh, topic-specific content!`;
    // Saving adds a new entry to the history, so the version before this section was rewritten is
    // kept beside it while there is room.
    showResult(renewed.exemplar, request, warnings, success);
  } catch (error) {
    const failure = messageOf(error) ? withAdvice(error) : 'Failed to regenerate section. Please try again.';
    showStatusMessage(failure, 'error');
  } finally {
    setGenerating(false);
    // This has to follow `setGenerating(false)`, as a button that is still disabled cannot take
    // the focus.
    restoreLostFocus(pressed, { preventScroll: true });
  }
}
