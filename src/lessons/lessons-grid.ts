import { render } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { copyToClipboard } from '../core/files/clipboard';
import { page } from '../core/page';
import { serverNow } from '../core/platform-time';
import { storage } from '../core/store';
import type { Lesson } from '../domain/lessons/lesson';
import { showToastNotification } from '../ui/messages';
import { lessonsBeingDeleted } from './delete-lesson';
import { lessonCard, noLessons } from './lesson-card';
import { lessonStatus } from './lesson-status';
import { isLocalId } from './listed-lessons';
import { showWaitingLessons, waitingLessons, waitingOf } from './unsent-lessons';

/** Draws the teacher's lessons. Cards whose lesson is the same as before are left alone. */
export function loadLessonsGrid(): void {
  const grid = document.getElementById('lessons-grid');
  if (!grid) return;
  showWaitingLessons();
  const waiting = waitingLessons();
  const card = (lesson: Lesson) => {
    const status = lessonStatus(lesson, serverNow());
    const isDeleting = lessonsBeingDeleted.has(lesson.id);
    const unsent = waitingOf(lesson, lesson.title, waiting);
    const shown = [lesson, status.label, status.countdown, isDeleting, unsent?.keptAt, unsent?.refused];
    return guard(shown, () => lessonCard(lesson, status, isDeleting, unsent));
  };
  // The page's markup shows "No lessons created yet" until the first draw.
  grid.querySelector('.first-view')?.remove();
  render(storage.lessons.length ? repeat(storage.lessons, ({ id }) => id, card) : noLessons, grid);
}

document.addEventListener('unsent-changed', event => {
  if ((event as CustomEvent).detail !== 'lesson') return;
  loadLessonsGrid();
  // Another tab has sent the lesson or deleted it. Reading the list again tells which.
  const isUnclear = storage.lessons.some(lesson => isLocalId(lesson.id) && !waitingOf(lesson));
  if (isUnclear && page.dashboardSync?.isActive) void page.dashboardSync.syncAfterDataChange('lesson_update');
});

/** Redraws from memory, for page scripts. */
export function refreshAllLessons(): void {
  page.loadLessonsGrid();
  page.updateDashboardStats();
  alert('✅ Lessons refreshed');
}

export async function copyLessonCode(code: string): Promise<void> {
  if (await copyToClipboard(code))
    showToastNotification(`Lesson code copied: ${code}`, 'success', undefined, 3000);
  else alert('Failed to copy lesson code. Please try again.');
}
