import { html, render, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { messageOf } from '../../domain/basics/errors';
import { type NotTakenView, notTakenView, type PendingLesson } from '../../domain/reports/not-taken';
import { findById, updateElementText } from '../../ui/elements';
import { cardId, lessonCard } from './not-taken-card';

let allNotTakenExpanded = false;
let lessons: PendingLesson[] = [];

/** Cards that stand open, by lesson id. */
const openCards = new Set<string>();
/** Open cards whose lists have been drawn. All lessons of a year together are a hundred thousand elements. */
const drawnCards = new Set<string>();

export const getNotTakenData = (): NotTakenView =>
  notTakenView(storage, findById<HTMLInputElement>('not-taken-search-input')?.value);

/** Lists are drawn when their card comes near the window. */
const approaching = new IntersectionObserver(
  entries => {
    const near = entries.filter(({ isIntersecting }) => isIntersecting);
    for (const { target } of near) drawnCards.add((target as HTMLElement).dataset.lesson!);
    if (near.length) drawCards();
  },
  { rootMargin: '300px' },
);

// Lists are drawn as they come into view. A printout needs those of all open cards.
window.addEventListener('beforeprint', () => {
  if (!findById('not-taken-content-container')?.offsetParent) return;
  for (const id of openCards) drawnCards.add(id);
  drawCards();
});

function drawCards(): void {
  const container = findById('not-taken-content-container')!;
  const none = html`
    <div class="empty-state">
      <h3>No Lessons Found</h3>
      <p>Please create or publish a lesson first to view student completion status.</p>
    </div>
  `;
  const cards = repeat(
    lessons,
    ({ lesson }) => lesson.id,
    entry => {
      const id = String(entry.lesson.id);
      const [isOpen, isDrawn] = [openCards.has(id), drawnCards.has(id)];
      return guard([entry, isOpen, isDrawn], () => lessonCard(entry, isOpen, isDrawn));
    },
  );
  show(container, lessons.length ? html`${cards}` : none);
  approaching.disconnect();
  for (const id of openCards) {
    const element = drawnCards.has(id) ? null : findById(cardId(id));
    if (element) approaching.observe(element);
  }
}

function show(container: HTMLElement, content: TemplateResult): void {
  container.querySelector('[data-waiting]')?.remove();
  render(content, container);
}

function setCount(id: string, value: number): void {
  updateElementText(id, value.toLocaleString());
}

/** Draws the section anew for what the search field holds now. */
export function filterNotTakenData(): void {
  update(setAllOpen);
}

function update(draw: () => void): void {
  const container = findById('not-taken-content-container');
  if (!container) return;
  try {
    const { overallStats, lessonsData } = getNotTakenData();
    setCount('not-taken-total-count', overallStats.notTaken);
    setCount('not-taken-completed-count', overallStats.completed);
    setCount('not-taken-enrolled-count', overallStats.totalEnrolled);
    setCount('not-taken-lessons-count', overallStats.totalLessons);
    lessons = lessonsData;
    draw();
  } catch (error) {
    const reason = messageOf(error) || 'An unexpected error occurred.';
    const sorry = html`
      <div class="notice danger"><h3>Error Displaying Not Yet Taken Students</h3><p>${reason}</p></div>
    `;
    show(container, sorry);
  }
}

/** Opens or closes all cards. */
function setAllOpen(): void {
  openCards.clear();
  drawnCards.clear();
  if (allNotTakenExpanded) for (const { lesson } of lessons) openCards.add(String(lesson.id));
  drawCards();
}

function expandAll(isExpanded: boolean): void {
  allNotTakenExpanded = isExpanded;
  const toggle = findById('not-taken-toggle-all-btn');
  if (toggle) toggle.textContent = isExpanded ? 'Collapse All' : 'Expand All';
}

export function loadNotTakenSection(): void {
  expandAll(false);
  filterNotTakenData();
}

/** Shows what has changed. Cards that stand open stay so. */
export const updateNotTakenSection = (): void => update(drawCards);

/** The lists may be minutes old, and teachers copy reminders from this section. So it reads them again and redraws. */
export async function refreshNotTaken(): Promise<void> {
  loadNotTakenSection();
  const { students, lessons, results } = storage;
  await page.loadNews(true);
  if (students !== storage.students || lessons !== storage.lessons || results !== storage.results) {
    updateNotTakenSection();
  }
}

export function toggleAllNotTakenLessons(): void {
  expandAll(!allNotTakenExpanded);
  setAllOpen();
}

export function toggleNotTakenLesson(lessonId: string): void {
  if (!findById(cardId(lessonId))) return;
  if (openCards.delete(lessonId)) drawnCards.delete(lessonId);
  else {
    openCards.add(lessonId);
    drawnCards.add(lessonId);
  }
  drawCards();
}

document.addEventListener('input', ({ target }) => {
  if ((target as Element).id === 'not-taken-search-input') page.filterNotTakenData();
});
