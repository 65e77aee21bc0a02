/*
 * Builds the plain texts that list students who have not taken an assessment. The exported
 * builders take students or a report view already picked by the caller, put a heading and counts
 * on top and end with the same closing lines. The section text is one numbered list, the texts for
 * a grade and for one lesson go through groupedText, and the report on all lessons walks the
 * ready-made groups of its view. Nothing is stored, but dates and the state of a lesson come from
 * serverNow at the moment of the call.
 */
import { serverNow } from '../../core/platform-time';
import { isLessonExpired, MANILA, parseLessonStartDate } from '../../domain/basics/dates';
import { groupBy } from '../../domain/basics/group-by';
import { byCharacters, byNumbers } from '../../domain/basics/order';
import type { Lesson } from '../../domain/lessons/lesson';
import { gradeOf, type Student, sectionOf } from '../../domain/people/student';
import type { NotTakenView } from '../../domain/reports/not-taken';

const HEAVY_RULE = '━'.repeat(28);
const LIGHT_RULE = '─'.repeat(28);
const CLOSING = [HEAVY_RULE, '📌 Please log in to Ovrana Online to complete your assessment.'];

/**
 * The fixed time zone makes the date independent of the device: at 17:00 UTC on May 1 the text
 * already says May 2, as Manila is eight hours ahead.
 */
const today = () =>
  new Date(serverNow()).toLocaleDateString('en-US', {
    month: 'short',
    day: 'numeric',
    year: 'numeric',
    timeZone: MANILA,
  });

const plural = ({ length }: unknown[]) => (length > 1 ? 's' : '');

/** A class chat gets these beside the lesson's code: with a username as well, anybody could sign in as a classmate. */
const numbered = (students: { name: string }[]) =>
  students.map(({ name }, index) => `${index + 1}. ${name || 'Unnamed Student'}`);

/** The lesson that a reminder is about; it may have been deleted since its card was drawn. */
export type Subject = Partial<Lesson>;

/** The lists name these lessons too, and a class would be asked to take what refuses it. */
function whyClosed({ status, startDate, endDate = null }: Subject): string {
  // One reading of the clock serves both comparisons below, so the end and the start are judged at
  // the same moment.
  const now = serverNow();
  // The first match wins: a draft whose end date has passed is still called a draft.
  if (status === 'draft') return ' · Draft, not open yet';
  if (isLessonExpired({ endDate }, now)) return ' · Has ended';
  // Number makes 0 of null and NaN of an invalid date. Neither is greater than now, so a start
  // parsed to one of these adds no note.
  return Number(parseLessonStartDate(startDate)) > now ? ' · Not open yet' : '';
}

/**
 * A draft titled Algebra with the code AB12 reads "📚 Lesson: Algebra (AB12) · Draft, not open
 * yet"; without a code the brackets go too.
 */
const lessonLine = (lesson: Subject, label = 'Lesson') =>
  `📚 ${label}: ${lesson.title || 'Untitled'}${lesson.code ? ` (${lesson.code})` : ''}${whyClosed(lesson)}`;

/** What the text is about, then the students by group, each group under its own line. */
function groupedText(
  about: string[],
  students: Student[],
  labelOf: (student: Student) => string,
  order: (a: string, b: string) => number,
  headline: (label: string, members: Student[]) => string,
): string {
  const groups = groupBy(students, labelOf);
  // Numbering starts again at 1 in each group, and the empty string at the end leaves a blank line
  // before the next headline or the closing.
  const lists = [...groups.keys()].sort(order).flatMap(label => {
    const members = groups.get(label)!;
    return [headline(label, members), ...numbered(members).map(line => `  ${line}`), ''];
  });
  return [...about, `📅 Date Generated: ${today()}`, HEAVY_RULE, '', ...lists, ...CLOSING].join('\n');
}

export const sectionText = (
  lesson: Subject,
  grade: string,
  section: string,
  pending: Student[],
  candidates: number,
): string =>
  [
    '📋 LIST OF STUDENTS NOT YET TAKEN ASSESSMENT',
    HEAVY_RULE,
    lessonLine(lesson),
    `🏫 Grade & Section: ${grade} - ${section}`,
    `👥 Pending Students: ${pending.length} of ${candidates}`,
    `📅 Date Generated: ${today()}`,
    HEAVY_RULE,
    ...numbered(pending),
    ...CLOSING,
  ].join('\n');

/**
 * The label is the section alone, since all students passed in are expected to share the grade
 * named in the heading.
 */
export const gradeText = (lesson: Subject, grade: string, pending: Student[]): string =>
  groupedText(
    [
      '📋 LIST OF STUDENTS NOT YET TAKEN ASSESSMENT',
      HEAVY_RULE,
      lessonLine(lesson),
      `🏫 Grade Level: ${grade} (All Sections)`,
      `👥 Total Pending: ${pending.length} Students`,
    ],
    pending,
    sectionOf,
    byCharacters,
    (section, members) => `📌 Section ${section} (${members.length} student${plural(members)}):`,
  );

/**
 * Here the label joins grade and section. With the section alone, students of two grades whose
 * sections share a name would land in one group.
 */
export const oneLessonText = (lesson: Subject, pending: Student[], enrolled: number): string =>
  groupedText(
    [
      '📋 SUMMARY OF STUDENTS NOT YET TAKEN ASSESSMENT',
      HEAVY_RULE,
      lessonLine(lesson),
      `👥 Total Pending: ${pending.length} of ${enrolled} Enrolled`,
    ],
    pending,
    student => `${gradeOf(student, 'No Grade')} - Section ${sectionOf(student)}`,
    byNumbers,
    (group, members) => `🏫 ${group} (${members.length} student${plural(members)}):`,
  );

/**
 * Lessons with nobody pending are dropped by their own stats. The counts are taken from the view
 * as they are, and grades and sections keep the order of its maps.
 */
export const allLessonsText = ({ overallStats, lessonsData }: NotTakenView): string =>
  [
    '📋 OVRANA ONLINE - UNASSESSED STUDENTS REPORT (ALL LESSONS)',
    HEAVY_RULE,
    `👥 Total Unassessed: ${overallStats.notTaken} Students`,
    `📅 Date: ${today()}`,
    HEAVY_RULE,
    '',
    ...lessonsData
      .filter(({ stats }) => stats.notTaken > 0)
      .flatMap(({ lesson, stats, gradeGroups }) => [
        lessonLine(lesson, 'LESSON'),
        `   Not Yet Taken: ${stats.notTaken} | Completed: ${stats.completed}`,
        `   ${LIGHT_RULE}`,
        ...[...gradeGroups.values()].flatMap(({ sections }) =>
          [...sections.values()].flatMap(({ gradeLevel, section, students }) => [
            `   🏫 ${gradeLevel} - Section ${section} (${students.length} unassessed):`,
            ...numbered(students).map(line => `      ${line}`),
            '',
          ]),
        ),
        '',
      ]),
    ...CLOSING,
  ].join('\n');
