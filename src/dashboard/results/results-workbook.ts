import { html } from 'lit-html';
import { shownUsername } from '../../core/class-data/shown-username';
import { delay } from '../../core/delay';
import { fileDate } from '../../core/files/download';
import {
  type Cell,
  dateCell,
  listSheet,
  type Sheet,
  type SheetColumn,
  saveWorkbook,
} from '../../core/files/spreadsheets';
import { serverNow } from '../../core/platform-time';
import { storage } from '../../core/store';
import { formatDateTime } from '../../domain/basics/format-date-time';
import { groupBy } from '../../domain/basics/group-by';
import { byCharacters } from '../../domain/basics/order';
import { classLabel, rosterIndex } from '../../domain/people/student';
import { assignedSetOf, lessonIdOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { byStudentName, codeAndDay } from './loaded-results';
import { summaryOf } from './summaries';

/** Completed results by the title of their lesson. */
export type LessonGroups = Record<string, Result[]>;

function percentOf(result: Result): number {
  const { percent, total } = summaryOf(result);
  return total ? percent : Math.round(Number(result.score) || 0);
}

function dayOf({ date }: Result): Cell {
  const day = dateCell(date || '');
  return typeof day === 'object' ? day : 'N/A';
}

const COLUMNS: SheetColumn<Result>[] = [
  ['Username', 15, ({ studentLrn }) => shownUsername(studentLrn)],
  ['Student Name', 25, ({ studentName }) => studentName],
  ['Assigned Set', 14, assignedSetOf],
  ['Score %', 12, percentOf],
  ['Correct', 10, result => summaryOf(result).count],
  ['Total', 10, result => summaryOf(result).total],
  ['Date', 15, dayOf],
  ['Status', 12, ({ status }) => status],
];

/** Longer names, and some signs in them, make a file that spreadsheet programs refuse or repair. */
export function sheetName(title: string, taken: string[]): string {
  const withoutQuotes = (name: string) => name.replace(/^'+|'+$/g, '');
  const withoutHalfEmoji = (name: string) => name.replace(/[\uD800-\uDBFF]$/, '');
  const cut = (name: string, length: number) => withoutQuotes(withoutHalfEmoji(name.slice(0, length)));
  // biome-ignore lint/suspicious/noControlCharactersInRegex: imported titles may hold them
  const plain = withoutQuotes(title.replace(/[[\]:/\\?*\x00-\x1f]/g, ''));
  const name = cut(plain, 31).trim() ? cut(plain, 31) : `Lesson_${taken.length + 1}`;
  const used = new Set([...taken, 'History'].map(other => other.toLowerCase()));
  let free = name;
  for (let count = 1; used.has(free.toLowerCase()); count += 1) free = `${cut(name, 25)}_${count}`;
  return free;
}

function blocks(results: Result[], inRoster: ReturnType<typeof rosterIndex>): Cell[][] {
  // Class records are in the order of the names, and teachers copy whole columns of scores.
  const sorted = [...results].sort(byStudentName);
  const classes = groupBy(sorted, result => classLabel(inRoster(result.studentLrn)));
  return [...classes.keys()]
    .sort(byCharacters)
    .flatMap(label => [
      [`Section: ${label}`],
      [],
      ...listSheet(label, COLUMNS, classes.get(label)!).rows,
      [],
    ]);
}

/** Lessons of one title share a sheet. Their scores must not end up in one column of the class record. */
function blocksOfTitle(results: Result[], inRoster: ReturnType<typeof rosterIndex>): Cell[][] {
  const lessons = [...groupBy(results, lessonIdOf).values()];
  if (lessons.length < 2) return blocks(results, inRoster);
  return lessons.flatMap(ofLesson => [
    [`Lesson Code: ${codeAndDay(ofLesson)}`],
    [],
    ...blocks(ofLesson, inRoster),
  ]);
}

/** One sheet a lesson, one block a class, as scores are copied into a class record. */
export async function writeResults(titles: string[], groups: LessonGroups): Promise<string> {
  const fileName = `Ovrana_Results_${fileDate()}.xlsx`;
  const inRoster = rosterIndex(storage.students);
  const sheets: Sheet[] = [];
  try {
    for (const title of titles) {
      showLoading(html`Preparing lesson ${sheets.length + 1} of ${titles.length}…`);
      // Lets the browser paint the progress between two lessons.
      await delay(0);
      sheets.push({
        name: sheetName(
          title,
          sheets.map(({ name }) => name),
        ),
        widths: COLUMNS.map(([, width]) => width),
        rows: [
          [`Lesson: ${title}`],
          [`Exported: ${formatDateTime(serverNow())}`],
          [],
          ...blocksOfTitle(groups[title], inRoster),
        ],
      });
    }
    showLoading(html`Writing ${fileName}…`);
    await saveWorkbook(fileName, sheets);
  } finally {
    hideLoading();
  }
  return fileName;
}
