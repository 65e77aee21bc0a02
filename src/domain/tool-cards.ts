/**
 * Holds one record for each tool, with the words and icons that the main pages, a phone's home
 * screen and the command palette show for it. It is plain data without logic: `shownOn` picks the
 * main pages of a card, and `command` describes its palette row. The order of the array and the
 * order in the palette are separate, so moving a record leaves its `command.place` as it was. The
 * compiler checks the names in `shownOn`, while `page` may be any string.
 */
type MainPage = 'index' | 'student-portal' | 'teacher-dashboard';

/** All that the pages say of a tool besides the tool's own page. */
export interface ToolCard {
  /** the page that the card opens */
  page: string;
  /**
   * The palette has a title of its own, so the two may differ: "Lesson Plan to PPT" here is "AI
   * PowerPoint Generator" there.
   */
  title: string;
  text: string;
  /**
   * Independent of `command.icon`; the quiz generator has the same icon in both, the rubric maker
   * has two different ones.
   */
  icon: string;
  /** the main pages whose Tools section shows it; the home page's list names every tool */
  shownOn: MainPage[];
  /** below its icon on a phone's home screen */
  homeScreenTitle: string;
  /** search engines leave it out */
  isUnlisted?: boolean;
  /** its row in the command palette, and which of the tools' rows that is */
  command: { place: number; title: string; icon: string; group: 'AI Generators' | 'Tools' };
}

/**
 * The cards that use this constant share one array, so changing it in place, such as with a push,
 * would alter the main pages of them all.
 */
const EVERYWHERE: MainPage[] = ['index', 'student-portal', 'teacher-dashboard'];
const DASHBOARD: MainPage[] = ['teacher-dashboard'];

/**
 * The places run from 1 to 8 without gap or repeat, and 1 to 4 are the AI generators, so another
 * tool in that group shifts the numbers after it. The types don't check this. The array has its
 * own order: `ppt-generator` stands first but has place 3.
 */
export const TOOL_CARDS: ToolCard[] = [
  {
    page: 'ppt-generator',
    title: 'Lesson Plan to PPT',
    text: 'Transform lesson plans into ready-to-present PowerPoint slides with AI.',
    icon: 'person-chalkboard',
    shownOn: EVERYWHERE,
    homeScreenTitle: 'PPT Generator',
    isUnlisted: true,
    command: { place: 3, title: 'AI PowerPoint Generator', icon: 'file-powerpoint', group: 'AI Generators' },
  },
  {
    page: 'sivra-lesson-plan',
    title: 'SIVRA Lesson Plan Generator',
    text: 'Generate complete, editable SIVRA lesson plans with competency unpacking.',
    icon: 'calendar-week',
    shownOn: EVERYWHERE,
    homeScreenTitle: 'SIVRA Plan',
    isUnlisted: true,
    command: { place: 1, title: 'SIVRA Lesson Plan Maker', icon: 'file-lines', group: 'AI Generators' },
  },
  {
    page: 'lesson-exemplar',
    title: 'MATATAG Lesson Exemplar',
    text: 'Generate DepEd MATATAG K-12 Curriculum-aligned Lesson Exemplars with AI.',
    icon: 'file-lines',
    shownOn: ['index', 'teacher-dashboard'],
    homeScreenTitle: 'Exemplar',
    isUnlisted: true,
    command: {
      place: 2,
      title: 'MATATAG Lesson Exemplar Generator',
      icon: 'book-bookmark',
      group: 'AI Generators',
    },
  },
  {
    page: 'quiz-generator',
    title: 'Quiz Generator',
    text: 'Generate quizzes, tests, and exams with multiple question types — AI-powered and DepEd-aligned.',
    icon: 'list-check',
    shownOn: DASHBOARD,
    homeScreenTitle: 'Quiz Gen',
    command: { place: 4, title: 'Quiz & Exam Generator', icon: 'list-check', group: 'AI Generators' },
  },
  {
    page: 'rubric-maker',
    title: 'Rubric Maker',
    text: 'Create professional analytic, holistic, project, and writing rubrics — printable with point values.',
    icon: 'table-cells',
    shownOn: DASHBOARD,
    homeScreenTitle: 'Rubric Maker',
    command: { place: 5, title: 'DepEd Rubric Maker', icon: 'table-list', group: 'Tools' },
  },
  {
    page: 'group-generator',
    title: 'Group & Seat Plan Generator',
    text: 'Randomly assign students to groups, create seat plans, or pick random students for class activities.',
    icon: 'people-group',
    shownOn: DASHBOARD,
    homeScreenTitle: 'Group Gen',
    command: { place: 8, title: 'Class Group Generator', icon: 'users', group: 'Tools' },
  },
  {
    page: 'certificate-maker',
    title: 'Certificate Maker',
    text: 'Design beautiful achievement and recognition certificates with 5 professional templates.',
    icon: 'award',
    shownOn: DASHBOARD,
    homeScreenTitle: 'Certificates',
    command: { place: 6, title: 'Certificate Maker', icon: 'award', group: 'Tools' },
  },
  {
    page: 'class-timer',
    title: 'Classroom Timer',
    text: 'Visual countdown, stopwatch, interval, and Pomodoro timer with sound alerts for classroom management.',
    icon: 'stopwatch',
    shownOn: DASHBOARD,
    homeScreenTitle: 'Timer',
    command: { place: 7, title: 'Interactive Class Timer', icon: 'stopwatch', group: 'Tools' },
  },
];
