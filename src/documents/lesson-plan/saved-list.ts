/*
 * Reads the teacher's saved lesson plans from device storage and draws them as cards.
 * drawSavedList reads the list afresh on each call, so it has to run again after a write, and it
 * hides the whole section when the list is empty.
 */
import { html, render } from 'lit-html';
import { readStoredList } from '../../core/device/stored-list';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { page } from '../../core/page';
import { formatDateTime } from '../../domain/basics/format-date-time';
import { onlyText, type SavedLessonPlan } from '../../domain/documents/lesson-plan';
import { byId } from '../../ui/elements';

export const savedPlans = (): SavedLessonPlan[] => readStoredList(TEACHER_KEYS.lessonPlans);

/**
 * Entries come from storage, so the texts pass through onlyText and most have a fallback. Without
 * a subject, "Grade 7" gives "General Study • Grade 7"; without a grade, filter also drops the
 * bullet.
 */
const card = ({ id, title, session, subject, grade, createdAt, updatedAt }: SavedLessonPlan) => html`
  <li class="card stack lp-saved">
    <h4>${onlyText(title) || 'Untitled Lesson Plan'}</h4>
    <span class="badge info">${onlyText(session) || 'Session 1'}</span>
    <p>${[onlyText(subject) || 'General Study', onlyText(grade)].filter(Boolean).join(' • ')}</p>
    <p class="hint">${formatDateTime(updatedAt || createdAt, '')}</p>
    <div class="row">
      <button class="btn" type="button" @click=${() => page.lpLoadSavedLessonPlan(id)}>Edit</button>
      <button class="btn btn-danger" type="button" @click=${() => page.lpDeleteSavedLessonPlan(id)}>Delete</button>
    </div>
  </li>`;

export function drawSavedList(): void {
  const plans = savedPlans();
  byId('lp-saved-section').hidden = !plans.length;
  render(plans.map(card), byId('lp-saved-list'));
}
