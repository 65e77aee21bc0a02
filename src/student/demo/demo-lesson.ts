import type { SessionStudent } from '../../core/session/session';
import type { Lesson } from '../../domain/lessons/lesson';

const now = new Date();
const inAYear = new Date(now.getTime() + 365 * 24 * 60 * 60 * 1000);

const video = (title: string, id: string) => {
  const link = `https://www.youtube.com/embed/${id}`;
  return { title, source: 'youtube', url: link, embedUrl: link };
};

const guide = 'https://drive.google.com/file/d/1OvranaMusicLessonGuide';

const questionPages = [
  {
    pageNumber: 1,
    type: 'multiple-choice',
    questionsText: `MULTIPLE CHOICE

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
    questions: [
      {
        id: 'q1',
        type: 'multiple-choice',
        question: 'How many lines does a musical staff have?',
        options: ['Three', 'Four', 'Five', 'Six'],
        correctAnswer: 2,
      },
      {
        id: 'q2',
        type: 'multiple-choice',
        question: 'Which word tells musicians to play softly?',
        options: ['Forte', 'Allegro', 'Piano', 'Presto'],
        correctAnswer: 2,
      },
    ],
  },
  {
    pageNumber: 2,
    type: 'identification',
    questionsText: `IDENTIFICATION

1. The note on the second line of the treble staff
2. The time signature of a waltz, written as beats/unit
3. The sign that raises a note by a half step`,
    questions: [
      {
        id: 'q3',
        type: 'identification',
        question: 'The note on the second line of the treble staff',
        correctAnswer: 'G',
      },
      {
        id: 'q4',
        type: 'identification',
        question: 'The time signature of a waltz, written as beats/unit',
        correctAnswer: '3/4',
      },
    ],
  },
  {
    pageNumber: 3,
    type: 'fill-blanks',
    questionsText: `FILL IN THE BLANKS

1. The speed of a piece of music is called its _____.
2. Three or more notes sounding together make a _____.
3. The distance from one C to the next is an _____.`,
    questions: [
      {
        id: 'q5',
        type: 'fill-blanks',
        question: 'The speed of a piece of music is called its _____.',
        correctAnswer: 'tempo',
      },
      {
        id: 'q6',
        type: 'fill-blanks',
        question: 'Three or more notes sounding together make a _____.',
        correctAnswer: 'chord',
      },
    ],
  },
];

export const DEMO_LESSON = {
  id: 'DEMO_LESSON_001',
  title: 'Q2 MUSIC LESSON DEMO',
  subject: 'MUSIC 10',
  code: 'DEMO101',
  status: 'Active',
  isDemo: true,
  videos: [video('Music Fundamentals', 'ZN41d7Txcq0'), video('Music Theory Basics', 'rgaTLrZGlk0')],
  materials: [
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
