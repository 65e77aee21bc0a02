/*
 * Builds the `results` row of one sample student for one lesson. The student's question set is
 * worked out first, then each question is answered by a weighted draw, and the answers are either
 * left as a running attempt or graded as a finished one. The draws come from generators seeded
 * with names and question texts, so a student does equally well whenever the class is made; only
 * the times follow the clock.
 */
import { getStudentAssignedSet } from '../../src/domain/attempts/assigned-set';
import { answerKey, type LockMap, lessonQuestions, lock } from '../../src/domain/attempts/attempt';
import { studentPages } from '../../src/domain/attempts/question-sets';
import type { ViolationReport } from '../../src/domain/attempts/violation-report';
import { DAY_MS, MANILA_MS } from '../../src/domain/basics/dates';
import { createSeededPRNG, hashStringSeed } from '../../src/domain/basics/seeded-random';
import { readLessonForStudent } from '../../src/domain/lessons/lesson';
import { calculateScoreFromAnswers, gradeAttempt } from '../../src/domain/results/grading';
import type { AnswerMap } from '../../src/domain/results/result-types';
import type { Row } from '../records';
import { answerTo, oneOf, type Random } from './answers';
import type { students } from './people';
import type { SampleLesson } from './sample-lesson';

type Student = (typeof students)[number];

const minute = 60_000;

/** A moment between 8 and 15 o'clock in Manila on one of the lesson's days, before now. */
function schoolTime({ starts = 0, ends = 0 }: SampleLesson, random: Random, now: number): number {
  // Midnight in Manila as a UTC moment: shifted to local time, cut to the whole day, shifted back.
  // At 20:00 UTC it is already the next day there, and that day counts.
  const today = Math.floor((now + MANILA_MS) / DAY_MS) * DAY_MS - MANILA_MS;
  // Offsets from today, without the closing day and without the future: `starts` -3 and `ends` 4
  // give -3 to 0, `starts` -5 and `ends` -2 give -5 to -3.
  const days = Array.from({ length: Math.min(ends - 1, 0) - starts + 1 }, (_, index) => starts + index);
  const time = (8 * 60 + random() * 7 * 60) * minute;
  // Today drops out while the drawn time is still to come. The range must therefore hold an
  // earlier day, or there may be nothing to choose from.
  const moments = days.map(offset => today + offset * DAY_MS + time).filter(moment => moment < now - minute);
  return Math.round(oneOf(moments, random));
}

/**
 * About 15 of 100 attempts get one or two entries, three minutes apart: two entries lie six and
 * three minutes before `time`.
 */
function violations(random: Random, time: number): ViolationReport {
  const count = random() < 0.15 ? 1 + Math.floor(random() * 2) : 0;
  return {
    totalViolations: count,
    violationLog: Array.from({ length: count }, (_, index) => ({
      type: 'Tab Change',
      details: 'Student switched away from assessment tab or opened another app',
      timestamp: new Date(time - (count - index) * 3 * minute).toISOString(),
      count: index + 1,
    })),
    maxViolationsReached: false,
    deviceSwitched: false,
    deviceSwitchCount: 0,
  };
}

/**
 * One student's attempt at a lesson, as the student's own page would have saved it: answered in the order
 * of the student's question set and graded by the same rules.
 */
export function attempt(
  sample: SampleLesson,
  lessonRow: Row,
  student: Student,
  state: { running: boolean; essaysScored: boolean },
  now: number,
): Row {
  // Each draw moves this generator on, so adding or reordering calls changes everything drawn
  // after them.
  const random = createSeededPRNG(hashStringSeed(`${student.username} ${sample.code}`));
  // Seeded by the student alone, to be the same in every lesson: from 0.35 up to 0.95.
  const ability = 0.35 + 0.6 * createSeededPRNG(hashStringSeed(student.username))();
  const lesson = readLessonForStudent(lessonRow);
  const assignedSet = getStudentAssignedSet({ lrn: student.username }, lesson);
  // Must precede `lessonQuestions`, so that numbering and answers follow this student's set.
  lesson.questionPages = studentPages(lesson, assignedSet);
  const all = lessonQuestions(lesson);
  const questions = all.map(({ question }) => question);

  const answered = state.running ? Math.ceil(all.length * (0.2 + random() * 0.6)) : all.length;
  const answers: AnswerMap = {};
  let locks: LockMap = {};
  for (const { question, globalIndex } of all.slice(0, answered)) {
    // Seeded by the question, so it is equally hard for the whole class. `leftItem` tells apart
    // items that share one question text.
    const difficulty =
      createSeededPRNG(hashStringSeed(question.question + (question.leftItem ?? '')))() * 0.4;
    // The chance runs from about 0.2, the weakest student at the hardest question, to above 1,
    // where the answer is certain. Ability 0.5 and difficulty 0.3 give 0.45.
    const isKnown = random() < ability + 0.25 - difficulty;
    answers[answerKey(globalIndex)] = answerTo(question, isKnown, sample, questions, random);
    locks = lock(locks, globalIndex);
  }

  const duration = Math.round((state.running ? 3 + random() * 12 : 12 + random() * 20) * minute);
  const end = state.running ? now : schoolTime(sample, random, now);
  const report = violations(random, end);
  const row = {
    lesson_id: lessonRow.id,
    student_lrn: student.username,
    student_username: student.username,
    student_name: student.fullName,
    teacher_id: lessonRow.teacher_id,
    lesson_title: sample.title,
    classroom_code: sample.code,
    total_questions: all.length,
    start_time: new Date(end - duration).toISOString(),
    time_taken: Math.round(duration / 1000),
    quiz_timer: sample.minutes,
    assigned_set: assignedSet,
    lifeline_credits: 5,
    violation_report: JSON.stringify(report),
    active_device_id: `sample-${student.username}`,
    device_switched: 0,
    device_switch_count: 0,
  };
  // A running attempt keeps the plain answers and locks by question key; a finished one stores the
  // graded list instead. `answered` is also the index of the next question, held to the last one
  // when none is left.
  if (state.running) {
    return {
      ...row,
      status: 'in_progress',
      score: 0,
      assessment_started: 1,
      current_page: all[Math.min(answered, all.length - 1)].pageNumber,
      answers: JSON.stringify(answers),
      locked_answers: JSON.stringify(locks),
    };
  }

  const graded = gradeAttempt(lesson, answers).answers;
  for (const answer of state.essaysScored ? graded : []) {
    if (answer.type !== 'essay') continue;
    // Ability 0.65 on a 10-point essay gives 7; no essay gets less than 1.
    answer.essayScore = Math.max(1, Math.round(answer.points! * (ability + 0.05)));
    answer.isCorrect = answer.essayScore === answer.points;
    answer.essayPending = false;
  }
  // The score is taken from `graded`, so this has to follow the loop that changes it.
  return {
    ...row,
    status: 'completed',
    score: Math.round(calculateScoreFromAnswers(graded).correct),
    assessment_started: 0,
    current_page: 1,
    submitted_at: new Date(end).toISOString(),
    submission_mode: 'online',
    answers: JSON.stringify(graded),
  };
}
