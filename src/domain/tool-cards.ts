export interface ToolCard {
  /** the page that the card opens */
  page: string;
  title: string;
  text: string;
  icon: string;
  /** the main pages whose Tools section shows it */
  shownOn: string[];
}

const EVERYWHERE = ['index', 'student-portal', 'teacher-dashboard'];
const DASHBOARD = ['teacher-dashboard'];

export const TOOL_CARDS: ToolCard[] = [
  {
    page: 'ppt-generator',
    title: 'Lesson Plan to PPT',
    text: 'Transform lesson plans into ready-to-present PowerPoint slides with AI.',
    icon: 'person-chalkboard',
    shownOn: EVERYWHERE,
  },
  {
    page: 'sivra-lesson-plan',
    title: 'SIVRA Lesson Plan Generator',
    text: 'Generate complete, editable SIVRA lesson plans with competency unpacking.',
    icon: 'calendar-week',
    shownOn: EVERYWHERE,
  },
  {
    page: 'lesson-exemplar',
    title: 'MATATAG Lesson Exemplar',
    text: 'Generate DepEd MATATAG K-12 Curriculum-aligned Lesson Exemplars with AI.',
    icon: 'file-lines',
    shownOn: ['index', 'teacher-dashboard'],
  },
  {
    page: 'quiz-generator',
    title: 'Quiz Generator',
    text: 'Generate quizzes, tests, and exams with multiple question types — AI-powered and DepEd-aligned.',
    icon: 'list-check',
    shownOn: DASHBOARD,
  },
  {
    page: 'rubric-maker',
    title: 'Rubric Maker',
    text: 'Create professional analytic, holistic, project, and writing rubrics — printable with point values.',
    icon: 'table-cells',
    shownOn: DASHBOARD,
  },
  {
    page: 'group-generator',
    title: 'Group & Seat Plan Generator',
    text: 'Randomly assign students to groups, create seat plans, or pick random students for class activities.',
    icon: 'people-group',
    shownOn: DASHBOARD,
  },
  {
    page: 'certificate-maker',
    title: 'Certificate Maker',
    text: 'Design beautiful achievement and recognition certificates with 5 professional templates.',
    icon: 'award',
    shownOn: DASHBOARD,
  },
  {
    page: 'class-timer',
    title: 'Classroom Timer',
    text: 'Visual countdown, stopwatch, interval, and Pomodoro timer with sound alerts for classroom management.',
    icon: 'stopwatch',
    shownOn: DASHBOARD,
  },
];
