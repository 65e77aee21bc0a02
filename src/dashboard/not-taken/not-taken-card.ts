/*
 * Renders one lesson of the not-yet-taken list as a card: a header with figures, and below it
 * grades, their sections and a table of students. The templates keep no state; whether a card is
 * open and whether its lists are drawn come in as arguments. Clicks go out through the page
 * object, and copy buttons pass themselves along so that feedback can appear on them.
 */
import chevronDown from 'icon:chevron-down';
import chevronUp from 'icon:chevron-up';
import copy from 'icon:copy';
import { html, nothing, type TemplateResult } from 'lit-html';
import { shownUsername } from '../../core/class-data/shown-username';
import { page } from '../../core/page';
import type { Lesson } from '../../domain/lessons/lesson';
import type { PendingGrade, PendingLesson, PendingSection } from '../../domain/reports/not-taken';

/**
 * The click may land on the icon inside the button, so currentTarget is used rather than target.
 * It has to be read while the event is being handled, since the browser clears it afterwards.
 */
const button = ({ currentTarget }: Event) => currentTarget as HTMLElement;

/**
 * Used both to draw a card and to find it again, so the two can't drift apart. The ids 1 and "1"
 * both give "not-taken-lesson-1".
 */
export const cardId = (lessonId: unknown): string => `not-taken-lesson-${lessonId}`;

/**
 * The section button passes only lesson, grade and section, not the students listed here. The
 * button in a row passes the student's own details, with an empty string for a lesson without a
 * title.
 */
function sectionBlock({ id, title }: Lesson, { section, gradeLevel, students }: PendingSection) {
  const count = students.length;
  return html`
    <div class="row apart">
      <h5>Section ${section} <span class="badge">${count} ${count > 1 ? 'Students' : 'Student'}</span></h5>
      <button class="btn btn-quiet" type="button" title="Copy unassessed students in Section ${section}"
        @click=${(event: Event) => page.copyNotTakenBySection(String(id), gradeLevel, section, button(event))}>
        ${copy} Copy Section (${count})
      </button>
    </div>
    <div class="table-box">
      <table class="table pending">
        <thead><tr><th>#</th><th>Username</th><th>Student Name</th><th>Status</th><th>Action</th></tr></thead>
        <tbody>
          ${students.map(
            ({ username, name, statusLabel }, index) => html`
              <tr>
                <td>${index + 1}</td>
                <td class="lrn">${shownUsername(username)}</td>
                <td>${name}</td>
                <td><span class="badge">${statusLabel}</span></td>
                <td>
                  <button class="btn btn-quiet btn-icon" type="button" title="Copy reminder for ${name}" aria-label="Copy reminder for ${name}"
                    @click=${(event: Event) =>
                      page.copySingleStudentNotTaken(
                        username,
                        name,
                        title || '',
                        gradeLevel,
                        section,
                        button(event),
                      )}>${copy}</button>
                </td>
              </tr>
            `,
          )}
        </tbody>
      </table>
    </div>
  `;
}

/**
 * The sections are spread into an array because the iterator of values() need not have a map
 * method. They appear in the order in which they are stored.
 */
const gradeBlock = (lesson: Lesson, { gradeLevel, totalPending, sections }: PendingGrade) => html`
  <div class="row apart grade-heading">
    <h4>${gradeLevel} <span class="badge warn">${totalPending} Not Yet Taken</span></h4>
    <button class="btn btn-quiet" type="button" title="Copy all unassessed students in ${gradeLevel}"
      @click=${(event: Event) => page.copyNotTakenByGrade(String(lesson.id), gradeLevel, button(event))}>
      ${copy} Copy ${gradeLevel} (${totalPending})
    </button>
  </div>
  ${[...sections.values()].map(section => sectionBlock(lesson, section))}
`;

const everyoneDone =
  '🎉 No unassessed students for this lesson! (All active students have completed or started the assessment)';

/** One lesson. Its list is drawn only when somebody is about to see it. */
export function lessonCard(
  { lesson, stats, gradeGroups }: PendingLesson,
  isOpen: boolean,
  isDrawn: boolean,
): TemplateResult {
  const { id, title, code, subject } = lesson;
  const { totalEnrolled, completed, inProgress, notTaken, completionRate } = stats;
  const name = title || 'Untitled Lesson';
  // This can't be read from notTaken, which a search can bring down to 0 while others are still
  // pending. With 4 enrolled, 1 completed and 1 in progress, 2 is not 4, so the card says that
  // nobody matches the search. With only those two enrolled it says that everyone is done.
  const isEveryoneDone = completed + inProgress === totalEnrolled;
  // The title button has no handler of its own: its click, also from the keyboard, bubbles to the
  // header, which toggles the card. The box around the copy button stops that bubbling, so copying
  // doesn't fold the card. A card that is open but not yet drawn shows its body without the lists.
  return html`
    <article id=${cardId(id)} class="card not-taken-lesson ${isOpen ? '' : 'collapsed'}" data-lesson=${id}>
      <div class="not-taken-header row" title="Click to expand or collapse lesson breakdown"
        @click=${() => page.toggleNotTakenLesson(String(id))}>
        <h3><button class="group-title" type="button" aria-expanded=${isOpen}>${isOpen ? chevronUp : chevronDown} ${name}</button></h3>
        ${code ? html`<span class="badge info" translate="no">${code}</span>` : nothing}
        ${subject ? html`<span class="badge">${subject}</span>` : nothing}
        <p class="soft small">
          Enrolled: ${totalEnrolled} · Completed: ${completed}
          ${inProgress ? `· In Progress: ${inProgress}` : ''} · <strong>Not Yet Taken: ${notTaken}</strong>
        </p>
        <div class="not-taken-action" @click=${(event: Event) => event.stopPropagation()}>
          ${
            notTaken
              ? html`
                  <button class="btn" type="button" title="Copy entire unassessed list for ${name}"
                    @click=${(event: Event) => page.copyNotTakenByLesson(String(id), button(event))}>
                    ${copy} Copy Lesson (${notTaken})
                  </button>
                `
              : isEveryoneDone
                ? html`<span class="badge ok">All Students Completed / In Progress</span>`
                : nothing
          }
        </div>
        <div class="progress" role="progressbar" aria-label="Completed" aria-valuenow=${completionRate}>
          <div .style=${`width: ${completionRate}%`}></div>
        </div>
      </div>
      ${
        isOpen
          ? html`
              <div class="not-taken-body stack">
                ${notTaken ? nothing : html`<p>${isEveryoneDone ? everyoneDone : 'No unassessed student matches this search.'}</p>`}
                ${isDrawn ? [...gradeGroups.values()].map(grade => gradeBlock(lesson, grade)) : nothing}
              </div>
            `
          : nothing
      }
    </article>
  `;
}
