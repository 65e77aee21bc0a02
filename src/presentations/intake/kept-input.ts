import { keepWork, readKeptWork } from '../../core/device/copy-on-phone';
import { restoreAfterSignIn } from '../../core/device/keep-while-hidden';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { isMap } from '../../domain/basics/wire';
import { toText } from '../../domain/presentations/deck';
import { render, state } from '../state';
import { hasNewPlan } from './generate';

/** A phone drops a hidden page while its teacher copies the next part of the plan from another app. */

/** As this page stored or found it last. A sign-in in another tab makes it hers, and the page may hold more by then. */
let ownInput = '';

/** Stores what was typed and read for the tab's next page. Answers whether it is safe. */
export function keepInput(): boolean {
  const { manualText, extractedText, fileName, useManual, selectedSession } = state;
  // A plan whose deck is made would only mix with the next one that is pasted.
  const input = hasNewPlan() && { manualText, extractedText, fileName, useManual, selectedSession };
  // This page has held no plan, so one in the store is another page's, and may wait for its teacher.
  if (!input && !ownInput) return true;
  ownInput = JSON.stringify(input);
  return keepWork(TEACHER_KEYS.pptInput, input);
}

function readInput(): void {
  const kept = readKeptWork(TEACHER_KEYS.pptInput);
  if (!isMap(kept)) return;
  ownInput = JSON.stringify(kept);
  Object.assign(state, {
    manualText: toText(kept.manualText),
    extractedText: toText(kept.extractedText),
    fileName: toText(kept.fileName),
    useManual: kept.useManual === true,
    selectedSession: state.selectedSession || toText(kept.selectedSession),
  });
}

/** What was typed before this script arrived stays. After a sign-in in another tab, a guest's words give way to hers. */
export function restoreInput(): void {
  if (state.manualText) keepInput();
  else readInput();
  restoreAfterSignIn(TEACHER_KEYS.pptInput, () => {
    if (JSON.stringify(readKeptWork(TEACHER_KEYS.pptInput)) === ownInput) return;
    state.selectedSession = '';
    readInput();
    render();
  });
}
