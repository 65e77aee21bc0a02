import { readJson, removeKey, writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { isMap } from '../../domain/basics/wire';
import { toText } from '../../domain/presentations/deck';
import { state } from '../state';
import { planText } from './generate';

/** A phone drops a hidden page while its teacher copies the next part of the plan from another app. */

/** Stores what was typed and read for the tab's next page. Answers whether it is safe. */
export function keepInput(): boolean {
  const { manualText, extractedText, fileName, useManual, selectedSession } = state;
  // A plan whose deck is made would only mix with the next one that is pasted.
  if (!planText().trim() || planText() === state.madeFrom) {
    removeKey('sessionStorage', TEACHER_KEYS.pptInput);
    return true;
  }
  const input = { manualText, extractedText, fileName, useManual, selectedSession };
  return writeKey('sessionStorage', TEACHER_KEYS.pptInput, JSON.stringify(input));
}

/** What the teacher has begun to type on this page already stays. */
export function restoreInput(): void {
  const kept = readJson('sessionStorage', TEACHER_KEYS.pptInput);
  if (!isMap(kept) || state.manualText) return;
  Object.assign(state, {
    manualText: toText(kept.manualText),
    extractedText: toText(kept.extractedText),
    fileName: toText(kept.fileName),
    useManual: kept.useManual === true,
    selectedSession: state.selectedSession || toText(kept.selectedSession),
  });
}
