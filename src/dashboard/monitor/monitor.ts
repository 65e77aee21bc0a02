/*
 * Builds the table of assessments that are still running, grouped by lesson and class.
 * loadInProgressTable filters the stored results and turns each into an Attempt whose name, title
 * and page count are already resolved, so the columns mostly just print fields. It then hands
 * sorted groups to one shared GroupedTable, which also serves the search and the folding of
 * groups. A refresh loads news first and then draws again through the page object.
 */
import { html } from 'lit-html';
import { shownUsername } from '../../core/class-data/shown-username';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { masterPages } from '../../domain/attempts/question-sets';
import { groupBy } from '../../domain/basics/group-by';
import { byCharacters } from '../../domain/basics/order';
import type { Lesson } from '../../domain/lessons/lesson';
import { classLabel, rosterIndex } from '../../domain/people/student';
import { assignedSetOf, isRunning, lessonIdOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { GroupedTable } from '../../ui/tables/grouped-table';
import { deviceBadge, violationsBadge } from '../cells';
import { removeDemoRows } from '../live/demo-rows';
import { startCountdowns } from './countdowns';

/** One attempt under way, as the monitor shows it. */
interface Attempt {
  result: Result;
  lrn: string;
  name: string;
  lesson: string;
  pages: number;
}

/**
 * Keyed by the lesson object, not its id: a lesson that arrives as a new object is counted again,
 * and an old entry can go with its lesson.
 */
const pageCounts = new WeakMap<Lesson, number>();

/** Every set has as many pages as the first. */
function pageCount(lesson: Lesson): number {
  // A stored count of 0 is kept too, because ?? falls through only on a missing entry.
  const count = pageCounts.get(lesson) ?? masterPages(lesson).length;
  pageCounts.set(lesson, count);
  return count;
}

function lessonFor(result: Result): Lesson | undefined {
  const id = lessonIdOf(result);
  // Codes are compared in upper case. The check for '' keeps a result without a code from matching
  // a lesson whose code is empty.
  const code = String(result.lessonCode || '').toUpperCase();
  return storage.lessons.find(
    lesson => String(lesson.id) === id || (code !== '' && lesson.code?.toUpperCase() === code),
  );
}

function titleFor(result: Result, lesson?: Lesson): string {
  const { lessonCode, lessonTitle } = result;
  // Empty strings fall through as well. With no lesson and no stored title, the code FRAC11 gives
  // "Lesson (FRAC11)", and with no code either it is "Assessment".
  return lesson?.title || lessonTitle || (lessonCode ? `Lesson (${lessonCode})` : 'Assessment');
}

const table = new GroupedTable<Attempt>({
  bodyId: 'in-progress-table-body',
  searchId: 'progress-search-input',
  prefix: 'progress-group-',
  columns: [
    { heading: 'Username', place: 'lrn', width: 8, text: ({ lrn }) => shownUsername(lrn) },
    {
      heading: 'Name',
      place: 'name',
      width: 8.25,
      grow: 1.4,
      text: ({ name }) => name,
      cell: ({ name, result }) => html`
        ${name}
        ${deviceBadge(result, 'Device Changed', times => `Student transferred/resumed assessment on a new device (Switched ${times})`)}
      `,
    },
    { heading: 'Lesson', width: 6.5, grow: 0.7, inTitle: true, text: ({ lesson }) => lesson },
    {
      heading: 'Set',
      place: 'set',
      width: 4.9,
      cell: ({ result }) => html`<span class="badge">${assignedSetOf(result)}</span>`,
    },
    {
      heading: 'Progress',
      place: 'page-of',
      width: 6.75,
      // An attempt with no current page, or page 0, is shown on page 1, for example "Page 1 / 5".
      cell: ({ result, pages }) => `Page ${result.currentPage || 1} / ${pages}`,
    },
    {
      heading: 'Time Remaining',
      place: 'time',
      width: 8.5,
      // The cell holds no time itself. Its id carries the result's id, so that each attempt has an
      // element of its own.
      cell: ({ result }) => html`<span id="timer-${result.id}"></span>`,
    },
    {
      heading: 'Violations',
      place: 'violations',
      width: 5.5,
      cell: ({ result }) => violationsBadge(result),
    },
    {
      heading: 'Actions',
      place: 'actions',
      width: 5,
      buttons: true,
      cell: ({ result, name }) => html`
        <button class="btn btn-quiet delete" type="button" title="Reset attempt" aria-label="Reset the attempt of ${name}"
          @click=${() => page.resetStudentAttempt(result.id)}>Reset</button>
      `,
    },
  ],
  card: ['name name time', 'lrn lrn page-of', 'set violations actions'],
  empty: 'No students currently taking assessments',
  togglesEachRow: true,
  onDraw: startCountdowns,
  keyOf: ({ result }) => result.id,
  extras: ({ items }) => html`<span class="badge">${items.length}</span>`,
  // Name and lesson go into the data attributes in lower case, while the username keeps its case.
  row: ({ result, lrn, name, lesson }, groupId, cells) => html`
    <tr id="progress-row-${result.id}" class="progress-row ${groupId}"
      data-lrn=${lrn} data-name=${name.toLowerCase()} data-lesson=${lesson.toLowerCase()}>
      ${cells}
    </tr>
  `,
});

/** Draws the attempts under way, by lesson and class, and starts their countdowns. */
export function loadInProgressTable(): void {
  const inRoster = rosterIndex(storage.students);
  const running = storage.results.filter(isRunning);
  // Roster and lesson are looked up anew on every draw. A student missing from the roster falls
  // back to the name in the result, then to the username, and an attempt whose lesson isn't found
  // counts as one page.
  const attempts = running.map((result): Attempt => {
    const lrn = result.studentLrn;
    const lesson = lessonFor(result);
    return {
      result,
      lrn,
      name: String(inRoster(lrn)?.name || result.studentName || lrn || 'Student'),
      lesson: titleFor(result, lesson),
      pages: lesson ? pageCount(lesson) : 1,
    };
  });
  const classOf = ({ lrn }: Attempt) => classLabel(inRoster(lrn), '', 'General');
  // The key joins title and class, as in "Fractions|||General", so lessons with the same title
  // share a group within a class. Sorting by key puts lessons in order first and classes within
  // them. Everyone in a group shares both parts, so the first item can supply the heading.
  const groups = [...groupBy(attempts, attempt => `${attempt.lesson}|||${classOf(attempt)}`)];
  table.draw(
    groups
      .sort(([one], [other]) => byCharacters(one, other))
      .map(([key, items]) => ({ key, title: `${items[0].lesson} - ${classOf(items[0])}`, items })),
  );
  removeDemoRows(isRunning);
}

export const filterProgress = (term: string): void => table.filter(term);
export const toggleProgressGroup = (groupId: string): void => table.toggle(groupId);

export async function refreshInProgressTable(): Promise<void> {
  try {
    // The news must be in before the table is drawn, or the old results would be shown again. A
    // failure in either step ends in the alert.
    await page.loadNews(true);
    page.loadInProgressTable();
  } catch (error) {
    console.error('❌ The attempts under way could not be shown', error);
    alert('Failed to refresh in-progress table. Please try again.');
  }
}
