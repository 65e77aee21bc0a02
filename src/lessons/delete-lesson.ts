import { apiClient } from '../core/api/client';
import { page } from '../core/page';
import { confirmedTime } from '../core/platform-time';
import { removeRecords, storage } from '../core/store';
import { isDueForDeletion } from '../domain/basics/dates';
import { messageOf } from '../domain/basics/errors';
import type { Lesson } from '../domain/lessons/lesson';
import { whileBusy } from '../ui/waiting/while-busy';
import { editor } from './editor/editor-state';
import { keepVersion } from './editor/kept-drafts';
import { whoIsTaking } from './editor/saving/running-attempts';
import { hasResults, lessonById } from './listed-lessons';
import { forgetWaiting, isOnlyHere, isSameAsListed, platformIdOf, waitingOf } from './unsent-lessons';

/** Lessons whose deletion is under way. */
export const lessonsBeingDeleted = new Set<number>();

const question = (name: string, who: string) => `⚠️ Are you sure you want to delete "${name}"?

${who && `• ${who}\n`}• This will delete the lesson permanently
• All student results for this lesson will also be deleted
• This action cannot be undone

Click OK to delete, or Cancel to keep the lesson.`;

function whatToDo(message: string): string {
  if (message.includes('Database')) {
    return 'The database connection failed. Please:\n1. Check your internet connection\n2. Refresh the page\n3. Try again';
  }
  if (message.includes('not found')) {
    return 'The lesson was not found in the database.\nIt may have already been deleted.\n\nPlease refresh the page.';
  }
  return 'Please try again or contact support if the problem persists.';
}

function dropLesson(dropped: Lesson): void {
  removeRecords('lessons', ({ id }) => id === dropped.id);
  forgetWaiting(waitingOf(dropped));
}

/** On a weak connection this takes seconds, in which the button must not be pressed again. */
const reload = (): Promise<void> =>
  whileBusy('Looking for the lesson...', page.loadAllData(true)).catch(error =>
    console.warn('⚠️ The lessons could not be read again', messageOf(error)),
  );

/** The button that had the focus is gone with its card. The focus goes to the card that stands in its place now. */
function focusCard(place: number): void {
  const cards = document.querySelectorAll('#lessons-grid .lesson-card');
  const card = cards[Math.min(place, cards.length - 1)] ?? document.getElementById('lessons-section');
  card?.querySelector<HTMLElement>('.lesson-actions .btn, .btn-primary')?.focus({ preventScroll: true });
}

export async function deleteLesson(id: number): Promise<void> {
  const pressed = lessonById(id);
  const waiting = pressed && waitingOf(pressed);
  await reload();
  // A lesson whose reply was lost comes back from the reload under the platform's id.
  const lesson =
    lessonById(id) ?? storage.lessons.find(listed => waiting && isSameAsListed(waiting.record, listed));
  if (!lesson) {
    alert('❌ Lesson data is out of sync.\n\nRefreshing lesson list...');
    await reload();
    page.loadLessonsGrid();
    return;
  }
  const findWho = async () =>
    isOnlyHere(lesson) ? '' : whileBusy('Looking for students...', whoIsTaking(lesson));
  const who = await findWho();
  const isTwin = storage.lessons.some(other => other !== lesson && other.title === lesson.title);
  const name = isTwin ? `${lesson.code}: ${lesson.title}` : lesson.title;
  const place = storage.lessons.indexOf(lesson);
  if (!confirm(question(name, who))) return;
  // A class may have started while she read this.
  if ((await findWho()) !== who) return deleteLesson(lesson.id);

  lessonsBeingDeleted.add(lesson.id);
  page.loadLessonsGrid();
  let outcome: string;
  try {
    const platformId = await platformIdOf(lesson);
    const reply = platformId ? await apiClient.deleteLesson(platformId) : {};
    dropLesson(lesson);
    outcome = `✅ Lesson "${name}" deleted successfully!\n\n${reply.resultsDeleted ?? 0} student result(s) also deleted.`;
  } catch (error) {
    const { message } = error as Error;
    outcome = `❌ Failed to delete lesson.\n\nError: ${message}\n\n${whatToDo(message)}`;
  }
  lessonsBeingDeleted.delete(lesson.id);
  page.loadLessonsGrid();
  page.updateDashboardStats();
  alert(outcome);
  focusCard(place);
  if (page.dashboardSync?.isActive) await page.dashboardSync.syncAfterDataChange('lesson_delete');
}

/**
 * Lessons go 15 days after their end. Those with results wait for their teacher to take a backup; those that
 * somebody is working on wait too.
 */
function shouldAutoDelete(lesson: Lesson): boolean {
  return (
    isDueForDeletion(lesson, confirmedTime()) &&
    lesson.id !== editor.editingLessonId &&
    !waitingOf(lesson) &&
    !hasResults(lesson)
  );
}

/**
 * Part of every load that brought both lessons and results. A lesson that nobody has taken may have met a week without
 * classes: its teacher finds it among her drafts, also where the reply to its deletion was lost. They are on this device
 * alone, so a tab that she doesn't see leaves the lesson to the one that she opens next.
 */
export async function autoDeleteExpiredLessons(): Promise<void> {
  if (document.hidden) return;
  const titles: string[] = [];
  for (const lesson of storage.lessons.filter(shouldAutoDelete)) {
    if (!keepVersion(lesson, undefined, `ended-${lesson.id}`)) continue;
    try {
      await apiClient.deleteLesson(lesson.id);
      dropLesson(lesson);
      titles.push(`"${lesson.title}"`);
    } catch (error) {
      console.warn(`⚠️ "${lesson.title}" could not be deleted`, messageOf(error));
    }
  }
  if (!titles.length) return;
  // Android's user agent says "Linux; Android", so the last match counts.
  const systems = navigator.userAgent.match(/Android|iPhone|iPad|Windows|Macintosh|CrOS|Linux/g);
  page.showInAppNotification(
    'Ended more than 15 days ago and deleted',
    `${titles.join(', ')}. "Create Lesson" on this device (${systems?.at(-1) ?? 'browser'}) has a draft of each, and no other device has.`,
    true,
  );
}
