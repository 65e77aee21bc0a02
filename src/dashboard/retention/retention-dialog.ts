/*
 * Draws the dialog that lists ended lessons and offers to save and then delete them. With progress
 * it shows the busy state, without it the idle one, so the backup calls the same drawing function
 * for each step and again to give the button back after a failure. The lessons come from the
 * caller, while their results are looked up in the shared store. The buttons carry action names
 * instead of handlers; Escape is handled here, by a listener set when the module loads.
 */
import './retention.css';
import book from 'icon:book';
import download from 'icon:download';
import warning from 'icon:triangle-exclamation';
import xmark from 'icon:xmark';
import { html, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { serverNow } from '../../core/platform-time';
import { storage } from '../../core/store';
import { DAY_MS, lessonEnd } from '../../domain/basics/dates';
import type { Lesson } from '../../domain/lessons/lesson';
import type { Result } from '../../domain/results/result-types';
import { hideDialog } from '../../ui/dialogs/dialog';
import { drawDialog } from '../../ui/dialogs/draw-dialog';

/**
 * Its presence alone makes the dialog busy: a step at 0 percent shows the bar and disables the
 * button too.
 */
export interface Progress {
  text: string;
  percent: number;
}

/**
 * Both ids are compared as text, so 7 and "7" name the same lesson. Each call searches the store
 * as it is now, which lets the backup notice a result that a reload has brought in.
 */
export const resultsOf = ({ id }: Lesson): Result[] =>
  storage.results.filter(({ lessonId }) => String(lessonId) === String(id));

function daysOld(lesson: Lesson): number {
  // A missing or unreadable date parses to NaN, which is falsy, so the age then counts from the
  // lesson's end. Such a lesson must have an end.
  const since = Date.parse(lesson.createdAt || lesson.startDate || '') || lessonEnd(lesson)!.getTime();
  // Whole days, rounded down: 47 hours count as 1 day.
  return Math.floor((serverNow() - since) / DAY_MS);
}

const row = (lesson: Lesson): TemplateResult => html`
  <li>
    ${book}
    <div>
      <strong>${lesson.title || 'Untitled'}</strong>
      <p class="soft small">
        ${lesson.subject || 'N/A'} · Code: ${lesson.code || 'N/A'} · ${daysOld(lesson)} days old ·
        ${resultsOf(lesson).length} result(s)
      </p>
    </div>
  </li>
`;

const notice = html`
  <div class="notice warn stack small plain">
    <p>
      <strong>Important:</strong> The lessons listed below are older than <strong>15 days</strong> and will be
      <strong>permanently deleted</strong> from Ovrana.
    </p>
    <p>
      To protect your data, you must <strong>download a backup copy</strong> of each lesson — including its
      <strong>lesson content</strong>, <strong>student results</strong>, and <strong>item analysis</strong> —
      before it is removed.
    </p>
    <p>
      Click <strong>"Download All & Delete"</strong> to save everything to your device. The lessons will be
      deleted automatically <em>after</em> the download completes successfully.
    </p>
  </div>
`;

/**
 * LessonRetention.closeModal finds the dialog by this same id, written out there, so the two must
 * change together.
 */
const ID = 'lesson-retention-modal';

/**
 * While the same array is passed again, guard keeps the rows and the totals as they are, so a
 * progress step doesn't search all results for each lesson. Changing the array in place would
 * therefore not show; a new array is needed.
 */
const content = (lessons: Lesson[], progress?: Progress): TemplateResult => html`
  <div class="modal-header">
    <h2 id="${ID}-title">${warning} Lessons Expiring Soon — Download Required</h2>
    <button class="btn btn-quiet btn-icon" type="button" data-action="closeRetentionModal" aria-label="Close">
      ${xmark}
    </button>
  </div>
  <div class="modal-body stack">
    ${notice}
    <ul id="retention-lessons-list" class="stack">${guard([lessons], () => lessons.map(row))}</ul>
  </div>
  <div class="modal-footer">
    <p id="retention-summary" class="soft small">
      ${guard([lessons], () => `${lessons.length} lesson(s) • ${lessons.flatMap(resultsOf).length} result(s)`)}
      will be backed up & deleted
    </p>
    <div id="retention-progress" ?hidden=${!progress}>
      <p>
        <span class="spinner" aria-hidden="true"></span>
        <span id="retention-progress-text" role="status">${progress?.text}</span>
      </p>
      <div class="progress">
        <div id="retention-progress-bar" .style=${`width: ${progress?.percent ?? 0}%`}></div>
      </div>
    </div>
    <button class="btn" type="button" data-action="closeRetentionModal">Remind Me Later</button>
    <button
      id="retention-download-btn"
      class="btn btn-primary"
      type="button"
      data-action="downloadAndDeleteExpiredLessons"
      ?disabled=${Boolean(progress)}
    >
      ${progress ? html`<span class="spinner" aria-hidden="true"></span> Processing...` : html`${download} Download All & Delete`}
    </button>
  </div>
`;

export function drawRetentionDialog(lessons: Lesson[], progress?: Progress): HTMLElement {
  // The button is about to be disabled, which would drop the focus behind the dialog.
  if (progress && document.activeElement?.id === 'retention-download-btn')
    document.getElementById(ID)?.focus();
  return drawDialog(ID, content(lessons, progress), 'static');
}

/** Escape closes the dialog without putting off the offer: it comes back when the lessons section opens. */
document.addEventListener('keydown', ({ key }) => {
  // Looked up at each key press, because the listener outlives any one opening of the dialog.
  const dialog = document.querySelector<HTMLElement>(`#${ID}.active`);
  if (dialog && key === 'Escape') hideDialog(dialog);
});
