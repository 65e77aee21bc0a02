/*
 * Holds the lesson and the student that the demo sign-in uses in place of records from the
 * platform. The quiz is written once, as pages of short tuples, and `questionPage` turns them into
 * question objects. The lesson then offers the same questions both by page and as one flat list.
 * Its id is the one `isDemoSession` compares with, so the two must change together.
 */
import type { SessionStudent } from '../../core/session/session';
import type { Lesson } from '../../domain/lessons/lesson';

/**
 * Taken once, when the module loads: the lesson starts at that moment and stays open for 365 days.
 */
const now = new Date();
const inAYear = new Date(now.getTime() + 365 * 24 * 60 * 60 * 1000);

const video = (title: string, id: string) => {
  const link = `https://www.youtube.com/embed/${id}`;
  return { title, source: 'youtube', url: link, embedUrl: link };
};

const guide = 'https://drive.google.com/file/d/1OvranaMusicLessonGuide';

/**
 * With options, the correct answer is the index of one, counted from 0: for q1, 2 means 'Five'.
 * Without options it is the text itself.
 */
type DemoQuestion = [id: string, question: string, correctAnswer: string | number, options?: string[]];

/**
 * The page's type is copied onto each of its questions, so a page can't mix types.
 */
const questionPage = (
  pageNumber: number,
  type: string,
  questionsText: string,
  questions: DemoQuestion[],
) => ({
  pageNumber,
  type,
  questionsText,
  questions: questions.map(([id, question, correctAnswer, options]) => ({
    id,
    type,
    question,
    options,
    correctAnswer,
  })),
});

const questionPages = [
  questionPage(
    1,
    'multiple-choice',
    `MULTIPLE CHOICE

1. How many lines does a musical staff have?
A) Three
B) Four
C) Five
D) Six

2. Which word tells musicians to play softly?
A) Forte
B) Allegro
C) Piano
D) Presto`,
    [
      ['q1', 'How many lines does a musical staff have?', 2, ['Three', 'Four', 'Five', 'Six']],
      ['q2', 'Which word tells musicians to play softly?', 2, ['Forte', 'Allegro', 'Piano', 'Presto']],
    ],
  ),
  questionPage(
    2,
    'identification',
    `IDENTIFICATION

1. The note on the second line of the treble staff
2. The time signature of a waltz, written as beats/unit
3. The sign that raises a note by a half step`,
    [
      ['q3', 'The note on the second line of the treble staff', 'G'],
      ['q4', 'The time signature of a waltz, written as beats/unit', '3/4'],
    ],
  ),
  questionPage(
    3,
    'fill-blanks',
    `FILL IN THE BLANKS

1. The speed of a piece of music is called its _____.
2. Three or more notes sounding together make a _____.
3. The distance from one C to the next is an _____.`,
    [
      ['q5', 'The speed of a piece of music is called its _____.', 'tempo'],
      ['q6', 'Three or more notes sounding together make a _____.', 'chord'],
    ],
  ),
];

/**
 * The flat list holds the very objects of the pages, six in number, so a change to a question
 * shows in both places. The cast is needed because this literal doesn't match the `Lesson` type by
 * itself.
 */
export const DEMO_LESSON = {
  id: 'DEMO_LESSON_001',
  title: 'Q2 MUSIC LESSON DEMO',
  subject: 'MUSIC 10',
  code: 'DEMO101',
  status: 'Active',
  isDemo: true,
  videos: [video('Music Fundamentals', 'ZN41d7Txcq0'), video('Music Theory Basics', 'rgaTLrZGlk0')],
  documents: [
    {
      name: 'Music Lesson Guide',
      type: 'PDF',
      source: 'google-drive',
      url: `${guide}/view`,
      embedUrl: `${guide}/preview`,
    },
  ],
  quizTimer: 35,
  questionPages,
  questions: questionPages.flatMap<unknown>(page => page.questions),
  startDate: now.toISOString(),
  endDate: inAYear.toISOString(),
  createdAt: now.toISOString(),
} as unknown as Lesson;

export const DEMO_STUDENT: SessionStudent = {
  lrn: 'DEMO101',
  name: 'Demo Student',
  gradeLevel: 'Grade 10',
  section: 'DEMO',
  email: 'demo.student@example.com',
  isDemo: true,
};
