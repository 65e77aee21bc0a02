/*
 * Draws the completed results as a table grouped by lesson title and class. loadResultsTable
 * collects the stored results under a joint key, and groupOf turns each key into a group with its
 * badges and delete button. One GroupedTable instance does the drawing, filtering and toggling, so
 * these share its state. Each draw also records the groups in _resultGroups, from which a whole
 * group can later be deleted by its id.
 */
import { html, nothing } from 'lit-html';
import { page } from '../core/page';
import { storage } from '../core/store';
import { byAlphabet } from '../domain/order';
import type { Result } from '../domain/result';
import { classLabel, rosterIndex } from '../domain/student';
import { reportOf, violationCount } from '../domain/violation-report';
import { type Group, GroupedTable } from '../ui/grouped-table';
import { deviceBadge, violationsCell } from './cells';
import { removeDemoRows } from './demo-rows';
import { lookAfterResults } from './results-care';
import { summaryOf } from './summaries';

const day = new Intl.DateTimeFormat();

function dayOf({ date }: Result): string {
  // The check has to come before formatting: Intl.DateTimeFormat throws a RangeError on NaN, so
  // one unreadable date would stop the whole draw.
  const time = Date.parse(date);
  return Number.isNaN(time) ? 'N/A' : day.format(time);
}

/**
 * A summary with percent 80, count 8 and total 10 reads "80% (8/10)".
 */
const scoreOf = ({ percent, count, total }: ReturnType<typeof summaryOf>) =>
  `${percent}% (${count}/${total})`;

/**
 * Spells out a row's cells as text, down to the labels of its buttons. Whoever changes what a cell
 * shows should look here too. The line breaks keep the end of one cell from running into the next.
 */
function textOf(result: Result): string {
  const summary = summaryOf(result);
  const count = violationCount(reportOf(result));
  return [
    result.studentLrn,
    result.studentName,
    result.lessonTitle,
    summary.set,
    scoreOf(summary),
    summary.essayPending ? 'Essay Pending' : '',
    dayOf(result),
    count ? `🚨 ${count}` : '✅ None',
    'View Delete',
  ].join('\n');
}

const table = new GroupedTable<Result>({
  bodyId: 'results-table-body',
  searchId: 'results-search-input',
  prefix: 'result-group-',
  columns: 8,
  empty: 'No results available',
  keyOf: result => result.id,
  textOf,
  row(result, { groupId, isHidden }) {
    // The empty defaults are needed below, where toLowerCase would throw on undefined.
    const { id, studentLrn, studentName = '', lessonTitle = '' } = result;
    const summary = summaryOf(result);
    return html`
      <tr class=${groupId} ?hidden=${isHidden} data-lrn=${studentLrn} data-name=${studentName.toLowerCase()}
        data-lesson=${lessonTitle.toLowerCase()} data-set=${summary.set.toLowerCase()}
        data-violations=${violationCount(reportOf(result))} data-score=${summary.percent}>
        <td class="lrn">${studentLrn}</td>
        <td class="name">
          ${studentName}
          ${deviceBadge(result, 'Switched Device', times => `Completed on transferred device (Switched ${times})`)}
        </td>
        <td class="known">${lessonTitle}</td>
        <td class="set"><span class="badge">${summary.set}</span></td>
        <td class="score">
          ${scoreOf(summary)} ${summary.essayPending ? html`<span class="badge warn">Essay Pending</span>` : nothing}
        </td>
        <td class="date">${dayOf(result)}</td>
        ${violationsCell(result)}
        <td class="actions">
          <button class="btn btn-quiet" type="button" title="View Details" aria-label="View the details of ${studentName}"
            @click=${() => page.viewResultDetails(id)}>View</button>
          <button class="btn btn-quiet delete" type="button" title="Delete Result (Allows student to retake)"
            aria-label="Delete the result of ${studentName}" @click=${() => page.deleteResult(id)}>Delete</button>
        </td>
      </tr>
    `;
  },
});

/**
 * The ids are fixed when the table is drawn. Deleting a group goes by them, so a result that came
 * in since is left alone until the next draw.
 */
export interface ResultGroup {
  ids: Result['id'][];
  lessonTitle: string;
  sectionInfo: string;
  count: number;
}

/** The groups of the table as last drawn, by their ids. */
export const _resultGroups: Record<string, ResultGroup> = {};

function groupOf(key: string, items: Result[]): Group<Result> {
  // Sorts in place, which is harmless to the stored results because loadResultsTable built this
  // array itself.
  items.sort((a, b) => byAlphabet(a.studentName || '', b.studentName || ''));
  const [lessonTitle, sectionInfo] = key.split('|||');
  const count = items.length;
  const id = table.idOf(key);
  // The entry uses the id that the table derives from the key, and deleteGroup hands over the same
  // one. With another id the deletion would find no group.
  _resultGroups[id] = { ids: items.map(result => result.id), lessonTitle, sectionInfo, count };

  // Adds up the violations of all results in the group: 2, 0 and 1 give a badge of 3, and a sum of
  // 0 gives none.
  const violations = items.reduce((sum, result) => sum + violationCount(reportOf(result)), 0);
  const title = `${lessonTitle} - ${sectionInfo}`;
  const tip = `Delete ALL ${count} results in this group`;
  function deleteGroup(event: Event): void {
    // Keeps the click on the button from also reaching handlers on the elements around it.
    event.stopPropagation();
    void page.deleteResultGroup(id);
  }
  return {
    key,
    title,
    items,
    text: `${title} ${violations ? `🚨 ${violations}` : ''} ${count} Delete All`,
    extras: html`
      ${violations ? html`<span class="badge danger">🚨 ${violations}</span>` : nothing}
      <span class="badge">${count}</span>
      <button class="btn btn-quiet delete" type="button" title=${tip} @click=${deleteGroup}>Delete All</button>
    `,
  };
}

/** Draws the completed attempts, by lesson and class. */
export function loadResultsTable(): void {
  const inRoster = rosterIndex(storage.students);
  const byKey = new Map<string, Result[]>();
  for (const result of storage.results) {
    // A result without a status counts as completed; only a different status keeps it out.
    if (result.status && result.status !== 'completed') continue;
    const student = inRoster(result.studentLrn || '');
    // The key holds title and class, not the lesson's id, so two lessons with the same title share
    // a group for the same class. groupOf splits it at the same "|||", and both places must agree
    // on it.
    const key = `${result.lessonTitle || result.lesson_title || 'Unknown Lesson'}|||${classLabel(student)}`;
    const group = byKey.get(key);
    if (group) group.push(result);
    else byKey.set(key, [result]);
  }
  const halves = (key: string) => key.split('|||');
  // Though the title stands first in the key, the class decides first here. The title matters only
  // where byAlphabet gives 0 for the classes, so the lessons of one class stay together.
  const keys = [...byKey.keys()].sort((a, b) => {
    const [lessonA, classA] = halves(a);
    const [lessonB, classB] = halves(b);
    return byAlphabet(classA, classB) || byAlphabet(lessonA, lessonB);
  });
  table.draw(keys.map(key => groupOf(key, byKey.get(key)!)));
  removeDemoRows('completed');
  lookAfterResults();
}

export const filterResults = (term: string): void => table.filter(term);
export const toggleResultGroup = (groupId: string): void => table.toggle(groupId);
