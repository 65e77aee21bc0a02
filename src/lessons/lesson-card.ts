/*
 * Turns one lesson into the lit-html template of its card. The caller passes in the status, the
 * deletion flag and any change still waiting to be sent, so the card depends on its arguments and
 * keeps no state. Small helpers supply the dates, the kind of video and the notice about unsent
 * changes. The buttons go through the page object, whose operations are looked up when the button
 * is pressed.
 */
import book from 'icon:book';
import calendar from 'icon:calendar';
import question from 'icon:circle-question';
import clock from 'icon:clock';
import copy from 'icon:copy';
import heart from 'icon:heart';
import video from 'icon:video';
import { html, nothing, type TemplateResult } from 'lit-html';
import type { Unsent } from '../core/outbox/outbox';
import { page } from '../core/page';
import { formatDay, parseLessonEndDate, parseLessonStartDate } from '../domain/basics/dates';
import type { Lesson } from '../domain/lessons/lesson';
import type { LessonStatus } from './lesson-status';
import { isConflict, isDeletedElsewhere, isOnlyHere } from './unsent-lessons';

/**
 * Maps a status label to the badge's extra class. A draft gets none and keeps the plain look. A
 * new label in LessonStatus needs an entry here.
 */
const LOOKS = { DRAFT: '', Expired: 'danger', Upcoming: 'warn', Active: 'ok' };

const dayText = (date: Date | null) => (date ? formatDay(date) : 'N/A');

/**
 * The row appears only when both dates are set. A date that is set but parses to null still gets
 * its place, as N/A.
 */
function dates({ startDate, endDate }: Lesson): TemplateResult | typeof nothing {
  if (!startDate || !endDate) return nothing;
  const [start, end] = [parseLessonStartDate(startDate), parseLessonEndDate(endDate)];
  return html`<li class="lesson-dates">${calendar} ${dayText(start)} - ${dayText(end)}</li>`;
}

/**
 * One YouTube video is enough: a lesson with a YouTube link and an uploaded file is labelled
 * YouTube.
 */
function videoKind({ videos }: Lesson): string {
  if (!videos.length) return 'No video';
  return videos.some(({ source }) => source === 'youtube') ? 'YouTube' : 'Direct Video';
}

function unsentNote(code: string, unsent?: Unsent<unknown>): TemplateResult | typeof nothing {
  if (!unsent) return nothing;
  // Tested before the plain refusal below, because a conflict carries a refusal text too and would
  // otherwise lose its button for choosing a version.
  if (isConflict(unsent)) {
    return html`<div class="notice warn stack">
      <p>Your changes are not sent yet. ${unsent.refused}</p>
      <button class="btn" type="button" @click=${() => page.chooseLessonVersion(code)}>Choose what to keep</button>
    </div>`;
  }
  if (isDeletedElsewhere(unsent)) {
    return html`<p class="notice danger">This lesson was deleted elsewhere before your changes were sent. Edit and save it to create it anew, or delete it here too.</p>`;
  }
  // A reason means the platform answered and said no. Without one the change is merely waiting for
  // a connection.
  return unsent.refused
    ? html`<p class="notice danger">Not accepted: ${unsent.refused}</p>`
    : html`<p class="notice warn">Not sent yet. It will be sent when the connection is back.</p>`;
}

/** One lesson in the teacher's grid. */
export function lessonCard(
  lesson: Lesson,
  status: LessonStatus,
  isDeleting: boolean,
  unsent?: Unsent<unknown>,
): TemplateResult {
  const { id, title, subject, code } = lesson;
  const count = lesson.questions.length;
  // Values are inserted as text, so a title containing tags shows them literally. The heading's id
  // lets the three action buttons, which read the same on each card, be described by their
  // lesson's title. A timer of 0 or none reads "No limit".
  return html`
    <li class="card lesson-card stack">
      <div class="row apart">
        <span class="lesson-code">CODE: <strong translate="no">${code}</strong></span>
        <button class="btn btn-quiet btn-icon" type="button" title="Copy lesson code" aria-label="Copy lesson code ${code}"
          @click=${() => page.copyLessonCode(code)}>${copy}</button>
      </div>
      <div>
        <p class="row">
          ${isOnlyHere(lesson) ? html`<span class="badge warn">Only on this device</span>` : html`<span class="badge ${LOOKS[status.label]}">${status.label}</span>`}
          ${status.countdown ? html`<span class="badge danger">${status.countdown}</span>` : nothing}
        </p>
        <h3 id="lesson-${id}">${title}</h3>
        ${subject ? html`<p class="soft">${subject}</p>` : nothing}
        ${unsentNote(code, unsent)}
      </div>
      <ul class="hint lesson-facts">
        <li>${video} ${videoKind(lesson)}</li>
        <li>${clock} ${lesson.quizTimer ? `${lesson.quizTimer} min` : 'No limit'}</li>
        <li>${heart} ${lesson.lifelineCredits} Lifelines</li>
        <li>${question} ${count === 1 ? '1 question' : `${count} questions`}</li>
        ${dates(lesson)}
      </ul>
      <div class="row lesson-actions">
        <button class="btn" type="button" aria-describedby="lesson-${id}" @click=${() => page.editLesson(id)}>Edit</button>
        <button class="btn" type="button" aria-describedby="lesson-${id}" @click=${() => page.exportLessonJSON(id)}>Export</button>
        <button class="btn btn-danger" type="button" aria-describedby="lesson-${id}" ?disabled=${isDeleting} @click=${() => page.deleteLesson(id)}>
          ${isDeleting ? html`<span class="spinner" aria-hidden="true"></span> Deleting...` : 'Delete'}
        </button>
      </div>
    </li>
  `;
}

export const noLessons = html`<li class="card empty-state">${book}<p>No lessons created yet</p></li>`;
