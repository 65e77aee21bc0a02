/*
 * Adds a sample laboratory to the records: three codes, one assessment, and a class spread over
 * the steps of the first code. Codes and assessment are inserted first because the students' rows
 * carry their ids. How many steps an entrant has passed decides which further rows follow: a
 * submission after the create step, a scored result after the assess step.
 */
import { type LabAssessmentQuestion, scoreAnswers } from '../../src/domain/laboratory/assessment';
import { ASSESS_STEP, CREATE_STEP } from '../../src/domain/laboratory/cycle';
import { progressStatus } from '../../src/domain/laboratory/progress';
import type { Records } from '../records';
import { students } from './people';

export const SAMPLE_LAB_CODE = 'SINE24';

const questions: LabAssessmentQuestion[] = [
  {
    type: 'multiple-choice',
    question: 'Where do you put your clips in order?',
    options: ['The media panel', 'The timeline', 'The preview window'],
    answer: 'The timeline',
    points: 1,
  },
  {
    type: 'true-false',
    question: 'Background music should be louder than a speaking voice.',
    answer: 'false',
    points: 1,
  },
  {
    type: 'identification',
    question: 'What is the effect that leads from one clip to the next?',
    answer: 'transition',
    points: 2,
  },
  { type: 'fill-blanks', question: 'To cut one clip into two, you _____ it.', answer: 'split', points: 1 },
];

/**
 * `steps` counts the steps passed from the first on, without gaps. Without `grade` the work is
 * handed in but not yet graded.
 */
interface SampleEntrant {
  steps: number;
  answers?: string[];
  grade?: { score: number; teacher_notes: string };
}

/** Who has passed the create step has a link; who has passed the assess step has answers. */
const entrants: SampleEntrant[] = [
  {
    steps: 9,
    answers: ['The timeline', 'false', 'Transition', 'split'],
    grade: { score: 95, teacher_notes: 'Clear story, and the cuts follow the beat.' },
  },
  {
    steps: 9,
    answers: ['The timeline', 'true', 'transition', 'split'],
    grade: { score: 84, teacher_notes: 'Good title. Lower the music under the voice.' },
  },
  { steps: 9, answers: ['The timeline', 'false', 'filter', 'trim'] },
  { steps: 8, answers: ['The timeline', 'false', 'transition', 'cut'] },
  ...[7, 7, 6, 5, 4, 3, 1, 0].map(steps => ({ steps })),
];

export function addLaboratory(records: Records, teacherId: number): void {
  // `active` is 1 or 0 because better-sqlite3 refuses to bind booleans.
  const addCode = (topic_id: string, code: string, active: number) =>
    records.insert('lab_codes', { teacher_id: teacherId, topic_id, code, active });
  const lab_code_id = addCode('av-capcut', SAMPLE_LAB_CODE, 1);
  addCode('dim-pixel-art', 'KULAY8', 1);
  addCode('music-karaoke', 'KANTA7', 0);
  const lab_assessment_id = records.insert('lab_assessments', {
    lab_code_id,
    title: 'Video Editing Check',
    passing_score: 75,
    questions: JSON.stringify(questions),
  });

  // The twelve entrants take the students at positions 1 to 12, so the class needs at least
  // thirteen.
  for (const [place, { steps, answers, grade }] of entrants.entries()) {
    // The first student stays free to try the laboratory.
    const { username, fullName, section } = students[place + 1];
    const student = { lab_code_id, student_lrn: username, student_name: fullName };
    // Keyed by step, counted from 0: three steps give `{0: true, 1: true, 2: true}`.
    const ticks = Object.fromEntries(Array.from({ length: steps }, (_, step) => [step, true]));
    records.insert('lab_access', {
      ...student,
      section,
      step_progress: JSON.stringify(ticks),
      status: progressStatus(ticks),
    });
    // Passed when `steps` is greater than `CREATE_STEP`. An ungraded row leaves out `status`, so
    // the column's default applies.
    if (ticks[CREATE_STEP]) {
      records.insert('lab_submissions', {
        ...student,
        section,
        topic_id: 'av-capcut',
        output_link: `https://example.com/sample-videos/${username}`,
        ...(grade && { ...grade, status: 'graded' }),
      });
    }
    if (ticks[ASSESS_STEP] && answers) {
      // Spreading the list into an object stores answers by question position, as in `{"0": "The
      // timeline", "1": "false"}`. The fields that `scoreAnswers` returns become columns, so their
      // names must match the table.
      records.insert('lab_assessment_results', {
        ...student,
        lab_assessment_id,
        answers: JSON.stringify({ ...answers }),
        ...scoreAnswers(questions, answers),
      });
    }
  }
}
