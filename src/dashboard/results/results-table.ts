/*
 * Draws the table of completed results, one group for each pair of lesson title and class.
 * loadResultsTable renews the two name lookups, groups and sorts the results and hands the groups
 * to a GroupedTable, which calls back for headers, rows and cells. Scores in cells and in row
 * attributes both come from summaryOf, so they agree. While a group's header is drawn, extras also
 * records its result ids in _resultGroups; the Delete All button passes on just the group's id,
 * under which that record is kept.
 */
import { html, nothing } from 'lit-html';
import { shownUsername } from '../../core/class-data/shown-username';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { formatStoredDay } from '../../domain/basics/format-date-time';
import { groupBy } from '../../domain/basics/group-by';
import { byAlphabet } from '../../domain/basics/order';
import { classLabel, rosterIndex } from '../../domain/people/student';
import { assignedSetOf, isCompleted, violationCount } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import type { Column } from '../../ui/tables/columns';
import { type Group, GroupedTable } from '../../ui/tables/grouped-table';
import { deviceBadge, deviceText, violationsBadge, violationsText } from '../cells';
import { removeDemoRows } from '../live/demo-rows';
import { byStudentName, completedResults, countOfResults, lessonNames, lessonTitles } from './loaded-results';
import { repairScoresWhenIdle } from './repair-scores';
import { summaryOf } from './summaries';

/**
 * Three right of eleven give "27% (3/11)".
 */
function scoreOf(result: Result): string {
  const { percent, count, total } = summaryOf(result);
  return `${percent}% (${count}/${total})`;
}

/**
 * Both lookups are replaced at each draw, since lessons may have changed. Columns must therefore
 * call nameOf inside an arrow function; `text: nameOf` would hold on to the first lookup for good.
 */
let titleOf = lessonTitles();
let nameOf = lessonNames();

const SWITCHED = 'Switched Device';

const COLUMNS: Column<Result>[] = [
  { heading: 'Username', place: 'lrn', width: 8, text: ({ studentLrn }) => shownUsername(studentLrn) },
  {
    heading: 'Name',
    place: 'name',
    width: 8.25,
    grow: 1.25,
    // Holds the device text as well, so that a search for "switched device (2x)" finds the row.
    text: result => `${result.studentName} ${deviceText(result, SWITCHED)}`,
    cell: result => html`
      ${result.studentName}
      ${deviceBadge(result, SWITCHED, times => `Completed on transferred device (Switched ${times})`)}
    `,
  },
  { heading: 'Lesson', width: 6.5, grow: 0.7, inTitle: true, text: result => nameOf(result) },
  {
    heading: 'Set',
    place: 'set',
    width: 4.9,
    text: assignedSetOf,
    cell: result => html`<span class="badge">${assignedSetOf(result)}</span>`,
  },
  {
    heading: 'Score',
    place: 'score',
    width: 7.6,
    text: result => `${scoreOf(result)} ${summaryOf(result).essayPending ? 'Essay Pending' : ''}`,
    cell: result => html`
      ${scoreOf(result)} ${summaryOf(result).essayPending ? html`<span class="badge warn">Essay Pending</span>` : nothing}
    `,
  },
  { heading: 'Date', place: 'date', width: 6.1, text: ({ date }) => formatStoredDay(date, '') },
  {
    heading: 'Violations',
    place: 'violations',
    width: 5.5,
    text: violationsText,
    cell: violationsBadge,
  },
  {
    heading: 'Actions',
    place: 'actions',
    width: 7.9,
    buttons: true,
    text: () => 'View Delete',
    cell: ({ id, studentName }) => html`
      <button class="btn btn-quiet" type="button" title="View Details" aria-label="View the details of ${studentName}"
        @click=${() => page.viewResultDetails(id)}>View</button>
      <button class="btn btn-quiet delete" type="button" title="Delete Result (Allows student to retake)"
        aria-label="Delete the result of ${studentName}" @click=${() => page.deleteResult(id)}>Delete</button>
    `,
  },
];

interface ResultGroup {
  ids: Result['id'][];
  lessonTitle: string;
  sectionInfo: string;
  count: number;
}

/** The groups of the table as last drawn, by their ids. */
export const _resultGroups: Record<string, ResultGroup> = {};

type ClassResults = Group<Result> & Pick<ResultGroup, 'lessonTitle' | 'sectionInfo'>;

const violationsIn = ({ items }: Group<Result>) =>
  items.reduce((sum, result) => sum + violationCount(result), 0);

const table = new GroupedTable<Result>({
  bodyId: 'results-table-body',
  searchId: 'results-search-input',
  prefix: 'result-group-',
  columns: COLUMNS,
  card: ['name name score', 'lrn lrn date', 'set violations actions'],
  empty: 'No results available',
  keyOf: result => result.id,
  // Says in plain text what the title and extras show in the header; a change to one is needed in
  // the other too.
  headerText(group) {
    const violations = violationsIn(group);
    return `${group.title} ${violations ? `🚨 ${violations}` : ''} ${countOfResults(group.items.length)} Delete All`;
  },
  extras(group, id) {
    const violations = violationsIn(group);
    // The cast holds because table.draw gets its groups from loadResultsTable, which builds them
    // as ClassResults.
    const { items, lessonTitle, sectionInfo } = group as ClassResults;
    const count = items.length;
    // Recorded at drawing time, so the ids are those of the results that the button's count speaks
    // of.
    _resultGroups[id] = { ids: items.map(result => result.id), lessonTitle, sectionInfo, count };
    function deleteGroup(event: Event): void {
      // Otherwise the click would go on to handlers of the elements around the button.
      event.stopPropagation();
      void page.deleteResultGroup(id);
    }
    return html`
      ${violations ? html`<span class="badge danger">🚨 ${violations}</span>` : nothing}
      <span class="badge">${countOfResults(count)}</span>
      <button class="btn btn-quiet delete" type="button" title="Delete ALL ${count} results in this group" @click=${deleteGroup}>
        Delete All
      </button>
    `;
  },
  row(result, groupId, cells) {
    // Without the default, a result that has no name would make toLowerCase throw below.
    const { studentLrn, studentName = '' } = result;
    const summary = summaryOf(result);
    return html`
      <tr class=${groupId} data-lrn=${studentLrn} data-name=${studentName.toLowerCase()}
        data-lesson=${titleOf(result).toLowerCase()} data-set=${summary.set.toLowerCase()}
        data-violations=${violationCount(result)} data-score=${summary.percent}>
        ${cells}
      </tr>
    `;
  },
});

/** Draws the completed attempts, by lesson and class. */
export function loadResultsTable(): void {
  titleOf = lessonTitles();
  nameOf = lessonNames();
  const inRoster = rosterIndex(storage.students);
  const classOf = (result: Result) => classLabel(inRoster(result.studentLrn || ''));
  // The title comes from the lookup and not straight from the row, so a result stored as
  // "Fraktions" joins its lesson's group "Fractions" once the title is mended.
  const groups = groupBy(completedResults(), result => `${titleOf(result)}|||${classOf(result)}`);
  const classes = [...groups].map(([key, items]): ClassResults => {
    // Title and class make up the key, so the first item speaks for the whole group.
    const [lessonTitle, sectionInfo] = [titleOf(items[0]), classOf(items[0])];
    items.sort(byStudentName);
    return { key, title: `${lessonTitle} - ${sectionInfo}`, lessonTitle, sectionInfo, items };
  });
  // Sorted by class; the lesson title decides where two classes compare as equal.
  table.draw(
    classes.sort(
      (a, b) => byAlphabet(a.sectionInfo, b.sectionInfo) || byAlphabet(a.lessonTitle, b.lessonTitle),
    ),
  );
  removeDemoRows(isCompleted);
  repairScoresWhenIdle();
}

export const filterResults = (term: string): void => table.filter(term);
export const toggleResultGroup = (groupId: string): void => table.toggle(groupId);
