import { page } from '../../core/page';
import { closePanel, coversPage } from './open-close';

const SECTIONS = new Map([
  ['results', 'results'],
  ['monitoring', 'in-progress'],
  ['students', 'students'],
  ['lessons', 'lessons'],
  ['item-analysis', 'item-analysis'],
  ['not-taken', 'not-taken'],
  ['unassessed', 'not-taken'],
]);

const PAGES = new Map([
  ['sivra', 'sivra-lesson-plan'],
  ['exemplar', 'lesson-exemplar'],
  ['ppt', 'ppt-generator'],
]);

function openPage(name: string): void {
  // Loading the open generator again would empty its form.
  if (name === document.documentElement.dataset.page) closePanel();
  else location.assign(`./${name}`);
}

/** A reply only picks from these tables: nothing that it says becomes part of an address. */
export function executeNavigate(target: string): void {
  const section = SECTIONS.get(target);
  const pageName = PAGES.get(target);
  if (pageName) openPage(pageName);
  else if (section && 'showDashboardSection' in page) {
    if (coversPage()) closePanel();
    void page.showDashboardSection(section);
  } else if (section && section !== 'not-taken') location.assign(`./index?page=${section}`);
}

export async function insertQuizToLesson(topic: string): Promise<void> {
  if (!('showAddLessonModal' in page)) return executeNavigate('lessons');
  // A feature lock, or a teacher who keeps their unsaved lesson, refuses.
  if ((await page.showAddLessonModal()) !== true) return;
  const name = topic || 'Quiz';
  const title = document.getElementById('lesson-title-input') as HTMLInputElement | null;
  if (title && !title.value) {
    title.value = `${name} Assessment`;
    title.dispatchEvent(new Event('input', { bubbles: true }));
  }
  alert(`⚡ Opened Lesson Creator for "${name}". Your questions can now be attached!`);
}
