/*
 * Works out, for each lesson that is not archived, which students have no attempt at it, grouped
 * by grade and section, with the counts beside them. notTakenView prepares a sorted roster and the
 * attempts by lesson once, and pendingIn then walks that roster for each lesson. The grouping does
 * not sort again: it relies on the order of the roster. Roster and attempts meet on lower-case
 * LRNs, and lessons on their ids as strings.
 */
import { groupBy } from '../basics/group-by';
import { byAlphabet, byCharacters, byNumbers } from '../basics/order';
import { isFound, searchText } from '../basics/text';
import type { Lesson } from '../lessons/lesson';
import { classLabel, gradeOf, type Student, sectionOf } from '../people/student';
import { percentage } from '../results/grading';
import { isRunning, lessonIdOf } from '../results/result-row';
import type { Result } from '../results/result-types';

export type PendingStudent = ReturnType<typeof pendingStudent>;

export interface PendingSection {
  section: string;
  gradeLevel: string;
  students: PendingStudent[];
}

export interface PendingGrade {
  gradeLevel: string;
  /**
   * Counts the students of all sections of the grade together.
   */
  totalPending: number;
  sections: Map<string, PendingSection>;
}

export type NotTakenView = ReturnType<typeof notTakenView>;
export type PendingLesson = NotTakenView['lessonsData'][number];

/**
 * Lower-case LRNs. As these are sets, several attempts by one student at a lesson count once, but
 * a student can be in both sets.
 */
interface Attempts {
  completed: Set<string>;
  inProgress: Set<string>;
}

/** Who has completed or begun which lesson, from one walk through the results. */
function attemptsByLesson(results: Result[]): Map<string, Attempts> {
  const lessons = new Map<string, Attempts>();
  for (const result of results) {
    const student = result.studentLrn.toLowerCase();
    // Without this, a result that has no LRN would count as an attempt by any student on the
    // roster whose LRN is empty, since that key is empty too.
    if (!student) continue;
    const id = lessonIdOf(result);
    const attempts = lessons.get(id) ?? { completed: new Set(), inProgress: new Set() };
    lessons.set(id, attempts);
    attempts[isRunning(result) ? 'inProgress' : 'completed'].add(student);
  }
  return lessons;
}

function pendingStudent(student: Student) {
  // Trimmed but in its own case, as this is what gets shown. The roster adds a lower-case key for
  // comparisons.
  const username = String(student.lrn ?? '').trim();
  return {
    username,
    lrn: username,
    name: student.name || 'Unnamed Student',
    gradeLevel: gradeOf(student),
    section: sectionOf(student),
    email: student.email || '',
    status: 'not_started',
    statusLabel: 'Not Started',
  };
}

const inShownOrder = (a: PendingStudent, b: PendingStudent) =>
  byNumbers(a.gradeLevel, b.gradeLevel) || byCharacters(a.section, b.section) || byAlphabet(a.name, b.name);

/** Grades and sections in the order in which they are shown. */
function inGroups(students: PendingStudent[]): Map<string, PendingGrade> {
  const grades = [...groupBy(students, student => student.gradeLevel)];
  return new Map(
    grades.map(([gradeLevel, members]) => {
      // Expects members in shown order already, because the maps are filled in the order in which
      // the groups arrive.
      const sections = [...groupBy(members, student => student.section)].map(
        ([section, students]) => [section, { section, gradeLevel, students }] as const,
      );
      return [gradeLevel, { gradeLevel, totalPending: members.length, sections: new Map(sections) }];
    }),
  );
}

interface Lists {
  students: Student[];
  lessons: Lesson[];
  results: Result[];
}

/**
 * Who has neither completed nor begun which lesson. A search narrows down the students listed, never the
 * figures of those who have.
 */
export function notTakenView({ students, lessons, results }: Lists, search = '') {
  const term = searchText(search.trim());
  // An empty term is part of any text, so without a search each lesson counts as found and lists
  // everybody who is pending.
  const holdsTerm = (...texts: unknown[]) => texts.some(text => searchText(text).includes(term));
  const roster = students
    .map(student => ({
      entry: pendingStudent(student),
      isFound: isFound(searchText(student.name), term) || holdsTerm(student.lrn, classLabel(student, '', '')),
    }))
    .sort((a, b) => inShownOrder(a.entry, b.entry))
    .map(student => ({ ...student, key: student.entry.username.toLowerCase() }));
  const attempts = attemptsByLesson(results);
  const totalEnrolled = students.length;

  function pendingIn(lesson: Lesson) {
    const ofLesson = attempts.get(String(lesson.id));
    const isFound = holdsTerm(lesson.title, lesson.code);
    const pending: PendingStudent[] = [];
    let completed = 0;
    let inProgress = 0;
    for (const student of roster) {
      // Completed is asked first, so a student who has finished once and begun again counts as
      // completed and not as in progress as well. The search is asked last, so it cannot change
      // either count.
      if (ofLesson?.completed.has(student.key)) completed += 1;
      else if (ofLesson?.inProgress.has(student.key)) inProgress += 1;
      else if (isFound || student.isFound) pending.push(student.entry);
    }
    // With a search, notTaken counts just the students listed, so the three counts can add up to
    // less than totalEnrolled.
    const stats = {
      totalEnrolled,
      completed,
      inProgress,
      notTaken: pending.length,
      completionRate: percentage(completed, totalEnrolled),
    };
    return { lesson, stats, gradeGroups: inGroups(pending) };
  }

  // The filter returns a new array, so the sort leaves the caller's lessons in their order.
  const lessonsData = lessons
    .filter(({ status }) => (status as string) !== 'archived')
    .sort((a, b) => byAlphabet(a.title || '', b.title || ''))
    .map(pendingIn);
  // Adds up lesson by lesson, so a student pending in two lessons counts twice here but once in
  // totalEnrolled.
  const sum = (figure: 'completed' | 'notTaken') =>
    lessonsData.reduce((total, { stats }) => total + stats[figure], 0);
  return {
    overallStats: {
      totalEnrolled,
      completed: sum('completed'),
      notTaken: sum('notTaken'),
      totalLessons: lessonsData.length,
    },
    lessonsData,
  };
}
