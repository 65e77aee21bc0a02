/*
 * Starts the certificates with one fresh page or the set kept from before, then connects the form,
 * canvas, keyboard and window events. The order in `startCertificates` counts: the state is filled
 * and the history cleared before `bringBack` restores a kept set into them. Only a fresh start has
 * its date corrected, at once and on each window focus until the first input.
 */
import { keepWhileHidden } from '../../core/device/keep-while-hidden';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { confirmTime, serverNow } from '../../core/platform-time';
import { lessonFieldValue } from '../../domain/basics/dates';
import { createPage, defaultDescription, shownText, TEXT_FIELDS } from '../../domain/tools/certificate';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { byId } from '../../ui/elements';
import { namePrints } from '../../ui/print/print-title';
import { keepFocusedInView } from '../controls';
import { onChanged } from './canvas/apply-to-all';
import { cmRebuildCanvas, fitCanvasToBackdrop, showCurrentPage } from './canvas/canvas';
import { commitEditedText } from './canvas/commit-text';
import { onPressOutsideCanvas, setUpEditing } from './canvas/editing';
import { fitTexts } from './canvas/fit-texts';
import { setUpToolbar } from './canvas/toolbar';
import { loadTypefaces } from './canvas/typefaces';
import { prepareExport } from './export/load';
import { controlOf, saveCurrentPage, setField } from './form';
import {
  bringBack,
  clearHistory,
  forgetRedo,
  hasUnsavedChanges,
  markSaved,
  onHistoryKey,
  pushHistory,
  workToKeep,
} from './history';
import { cmHandleLogoFile } from './logos';
import { certificates, currentPage } from './state';
import { watchTyping } from './typing-steps';

/** Not while the first word is being typed. */
const FETCH_WRITER_AFTER_MS = 3000;

function listenToForm(): void {
  for (const field of TEXT_FIELDS) {
    const control = controlOf(field);
    // Recorded on entering the field, so the snapshot holds the text as it was before any typing
    // there.
    control.addEventListener('focus', pushHistory);
    control.addEventListener('input', () => {
      // Read before `saveCurrentPage` overwrites it, as `onChanged` is told the former value.
      const before = currentPage()[field];
      saveCurrentPage();
      cmRebuildCanvas();
      onChanged(field, before);
    });
  }
  byId('cm-logo-file').addEventListener('change', cmHandleLogoFile);
}

const today = () => lessonFieldValue(new Date(serverNow())).slice(0, 10);

/** A school computer without a battery begins each day in another year, and forty certificates would bear it. */
async function correctDate(): Promise<void> {
  const page = currentPage();
  const { date } = page;
  await confirmTime();
  // A date that was deleted stays away.
  if (!date || date === today()) return;
  commitEditedText(document.activeElement);
  // During the wait the page may have been switched or its date edited, and then the correction is
  // dropped. The commit above comes first so that a date still being typed on the canvas counts as
  // edited.
  if (page !== currentPage() || page.date !== date) return;
  // Asked before the fields change. If nothing was unsaved, the corrected page becomes the saved
  // state below, so the correction alone doesn't count as unsaved work.
  const isUntouched = !hasUnsavedChanges();
  // Replaced only while it still equals the default for the old date; a description in the
  // teacher's own words stays.
  if (page.desc === defaultDescription(date)) setField('desc', defaultDescription(today()));
  setField('date', today());
  cmRebuildCanvas();
  if (isUntouched) markSaved();
}

export function startCertificates(): void {
  Object.assign(certificates, { pages: [createPage({ date: today() })], current: 0 });
  // Also marks the fresh page as saved; without this it would differ from the saved snapshot and
  // count as unsaved work from the start.
  clearHistory();
  showCurrentPage();
  const kept = keepWhileHidden(TEACHER_KEYS.certificates, workToKeep);
  if (kept) bringBack(kept);
  else {
    void correctDate();
    // A page that nobody has used stays open for days.
    addEventListener('focus', correctDate);
    document.addEventListener('input', () => removeEventListener('focus', correctDate), { once: true });
  }

  listenToForm();
  watchTyping(forgetRedo);
  setUpEditing();
  setUpToolbar();
  keepFocusedInView(byId('cm-tabs'));
  namePrints(() => `${currentPage().type} - ${shownText(currentPage(), 'name')}`);
  askBeforeLeaving(hasUnsavedChanges);
  document.addEventListener('keydown', onHistoryKey);
  document.addEventListener('input', () => setTimeout(prepareExport, FETCH_WRITER_AFTER_MS), { once: true });
  document.addEventListener('pointerdown', onPressOutsideCanvas);
  window.addEventListener('resize', fitCanvasToBackdrop);
  document.fonts.addEventListener('loadingdone', fitTexts);
  loadTypefaces(true).catch(error =>
    console.warn('⚠️ The certificates are shown without their typefaces:', error),
  );
}
