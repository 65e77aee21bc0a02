/*
 * Checks notTakenView against one small roster, three lessons and a list of raw rows that
 * readResult turns into results first. The view helper runs it with an optional search, and listed
 * flattens the nested grade and section maps into strings, so one comparison covers both grouping
 * and order. The last test brings its own lessons and no results.
 */
import { expect, it } from 'vitest';
import type { Lesson } from '../lessons/lesson';
import type { Student } from '../people/student';
import { readResult } from '../results/result';
import { notTakenView } from './not-taken';

const student = (lrn: string, name: string, gradeLevel?: string, section?: string): Student => ({
  lrn,
  name,
  gradeLevel,
  section,
});

/**
 * The LRN of Ana and the grade of Zeny carry spaces, yet the expected lists show ANA1 and put Zeny
 * into the same Grade 10/B as the others. The two named Gil tie in the sort and keep the order
 * they have here.
 */
const students = [
  student(' ANA1 ', 'Ana', 'Grade 10', 'B'),
  student('ben', 'Ben', 'Grade 2', 'a'),
  student('cara', 'Cara', 'Grade 2', '10'),
  student('dan', 'Dan', 'Grade 2', '2'),
  student('eva', 'Eva'),
  student('fe', 'Zeny', ' Grade 10 ', 'B'),
  student('gil', 'Gil', 'Grade 10', 'B'),
  student('hana', 'Gil', 'Grade 10', 'B'),
];

const lessons = [
  { id: 2, title: 'Weather', code: 'WTHR22', status: 'draft' },
  { id: 1, title: 'Fractions', code: 'FRAC11', status: 'published' },
  { id: 3, title: 'Old', status: 'archived' },
] as unknown as Lesson[];

/**
 * For lesson 1, ana1, ben and dan count as completed. A row without a status is read as completed,
 * so Ben's other row, still under way, changes nothing. The rows of an LRN outside the roster and
 * of lesson 9 add to no figure.
 */
const results = [
  { lessonId: '1', studentLrn: 'ana1', status: 'completed' },
  { lesson_id: 1, student_lrn: 'BEN', score: 0 },
  { lessonId: 1, studentLrn: 'cara', status: 'in_progress' },
  { lessonId: 1, studentLrn: 'ben', status: 'in_progress' },
  { lessonId: 1, studentLrn: 'dan', status: 'abandoned' },
  { lessonId: 1, studentLrn: 'has left', status: 'completed' },
  { lessonId: 9, studentLrn: 'dan', status: 'completed' },
].map(row => readResult(row));

const view = (search?: string) => notTakenView({ students, lessons, results }, search);

/** "Grade 10/B: Gil, Gil" for each group, in order. */
const listed = ({ gradeGroups }: ReturnType<typeof view>['lessonsData'][number]) =>
  [...gradeGroups.values()].flatMap(({ sections }) =>
    [...sections.values()].map(
      ({ gradeLevel, section, students }) =>
        `${gradeLevel}/${section}: ${students.map(({ username }) => username)}`,
    ),
  );

it('lists who has neither completed nor begun a lesson, by grade, section and name', () => {
  const { overallStats, lessonsData } = view();
  const [fractions, weather] = lessonsData;
  // 3 of 8 is 37.5 percent, which is expected as 38.
  expect(fractions.stats).toEqual({
    totalEnrolled: 8,
    completed: 3,
    inProgress: 1,
    notTaken: 4,
    completionRate: 38,
  });
  expect(listed(fractions)).toEqual(['Grade 10/B: gil,hana,fe', 'No Grade Level/No Section: eva']);
  // Grades go by number, so Grade 2 precedes Grade 10, but sections go by characters, so 10
  // precedes 2.
  expect(listed(weather)).toEqual([
    'Grade 2/10: cara',
    'Grade 2/2: dan',
    'Grade 2/a: ben',
    'Grade 10/B: ANA1,gil,hana,fe',
    'No Grade Level/No Section: eva',
  ]);
  // The figures add up over both lessons, 3 + 0 completed and 4 + 8 not taken, while the 8
  // enrolled are counted once.
  expect(overallStats).toEqual({ totalEnrolled: 8, completed: 3, notTaken: 12, totalLessons: 2 });
});

it.each([
  [' gil ', [['Grade 10/B: gil,hana'], ['Grade 10/B: gil,hana']]],
  [
    'wthr',
    [
      [],
      [
        'Grade 2/10: cara',
        'Grade 2/2: dan',
        'Grade 2/a: ben',
        'Grade 10/B: ANA1,gil,hana,fe',
        'No Grade Level/No Section: eva',
      ],
    ],
  ],
  ['grade 10 - b', [['Grade 10/B: gil,hana,fe'], ['Grade 10/B: ANA1,gil,hana,fe']]],
  ['nobody', [[], []]],
])('a search for "%s" leaves the figures of those who are done', (search, groups) => {
  const { overallStats, lessonsData } = view(search);
  expect(lessonsData.map(listed)).toEqual(groups);
  expect([overallStats.completed, lessonsData[0].stats.inProgress, overallStats.totalLessons]).toEqual([
    3, 1, 2,
  ]);
});

it('takes a lesson’s title as it stands: "Quiz 1" is no other quiz of Quarter 1', () => {
  const quizzes = ['Quarter 1 Quiz 1', 'Quarter 1 Quiz 2'].map((title, id) => ({ id, title }) as Lesson);
  const { lessonsData } = notTakenView({ students, lessons: quizzes, results: [] }, 'quiz 1');
  // The second title holds "Quiz" and "1" but not "quiz 1" in one piece, so it lists nobody, while
  // the first lists all 8 students.
  expect(lessonsData.map(({ stats }) => stats.notTaken)).toEqual([8, 0]);
});
