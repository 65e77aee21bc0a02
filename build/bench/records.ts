/*
 * Fills a platform with a teacher, students, lessons and results, and returns the ids that the
 * measurements need. Records are sent one at a time, because later ones refer to the ids of
 * earlier ones. Each result's answers come from a generator seeded with its number, so runs can be
 * compared with each other.
 */
import { createSeededPRNG } from '../../src/domain/basics/seeded-random.ts';

/** The records that the figures are taken with, made through the platform's own API. */
export async function send(
  method: 'POST' | 'PUT',
  url: string,
  path: string,
  record: object,
): Promise<{ id: number; teacher: { id: number } }> {
  const response = await fetch(`${url}/api/${path}`, {
    method,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(record),
  });
  // fetch resolves on error statuses too. Without this check a refused record would go unnoticed
  // and the figures would describe a smaller class.
  if (!response.ok) throw new Error(`${path}: ${await response.text()}`);
  return response.json();
}

const post = send.bind(null, 'POST');

/**
 * The right option is the first one, so question 3 offers 3, 4, 5 and 6 with index 0 as its
 * answer.
 */
const choice = (n: number) => ({
  type: 'multiple-choice',
  question: `Question ${n}: which of these numbers is ${n}?`,
  options: [`${n}`, `${n + 1}`, `${n + 2}`, `${n + 3}`],
  correctAnswer: 0,
});
const typed = (n: number) => ({
  type: 'identification',
  question: `Question ${n}: write the number ${n}`,
  answer: `${n}`,
});

/**
 * Gives twelve digits, the same for the same student each time: 42 becomes 700000000042. Other
 * files find a student's records by it.
 */
export const lrn = (n: number): string => `7${String(n).padStart(11, '0')}`;

function lesson(teacher_id: number, code: string, questions: number, byTyping: boolean) {
  const items = Array.from({ length: questions }, (_, i) => (byTyping ? typed(i + 1) : choice(i + 1)));
  // The one page holds the same questions as the lesson's flat list. Its type is taken from the
  // first item, so a lesson needs at least one question.
  const page = { pageNumber: 1, type: items[0].type, questionsText: '', questions: items };
  return {
    title: `Measured lesson ${code}`,
    subject: 'Mathematics',
    classroom_code: code,
    teacher_id,
    status: 'published',
    quiz_timer: 60,
    lifeline_credits: 5,
    materials: [],
    videos: [],
    documents: [],
    questions: items,
    question_pages: [page],
  };
}

/** A class of 300 with 60 lessons and results of 50 answers, and the lessons that a student takes. */
export async function fill(url: string, results = 1000) {
  const email = 'bench@example.com';
  const { teacher } = await post(url, 'teachers', { email, name: 'Bench Teacher' });
  const id = teacher.id;
  for (let n = 0; n < 300; n += 1) {
    // Grades run from 7 to 10 and sections from S0 to S7; student 13 is in grade 8, section S5.
    const record = {
      username: lrn(n),
      fullName: `Student ${n}`,
      gradeLevel: `${7 + (n % 4)}`,
      section: `S${n % 8}`,
    };
    await post(url, 'students', { ...record, lrn: lrn(n), teacher_id: id });
  }
  // Another section has just taken it.
  const { id: lessonId } = await post(url, 'lessons', lesson(id, 'CHOOSE', 50, false));
  await post(url, 'lessons', lesson(id, 'TYPING', 50, true));
  const lessons: number[] = [];
  // With the two lessons above, these 58 make 60.
  for (let n = 0; n < 58; n += 1) {
    lessons.push((await post(url, 'lessons', lesson(id, `BENCH${n}`, 50, false))).id);
  }
  let resultId = 0;
  for (let n = 0; n < results; n += 1) {
    // Answers that repeat each other would be compressed to next to nothing.
    const random = createSeededPRNG(n);
    const isCorrect = Array.from({ length: 50 }, () => random() > 1 / 3);
    // A wrong answer is the right number plus one: for the fifth question, 5 is correct and 6 is
    // wrong.
    const answers = isCorrect.map((isCorrect, i) => ({
      question: choice(i + 1).question,
      selected: `${i + (isCorrect ? 1 : 2)}`,
      selectedLetter: 'A',
      correct: `${i + 1}`,
      correctLetter: 'A',
      isCorrect,
      type: 'multiple-choice',
      essayPending: false,
    }));
    const score = isCorrect.filter(Boolean).length;
    // After 300 results the students start again, so result 650 belongs to student 50.
    const username = lrn(n % 300);
    // The last 40 results go to the CHOOSE lesson. The others use seven lessons for each round of
    // 300: result 650 is in round 2 and 650 % 7 is 6, so it takes lesson 2 × 7 + 6 = 20. Each
    // result is dated a minute before the previous one, which makes number 0 the newest.
    const row = await post(url, 'results', {
      teacher_id: id,
      lesson_id: n >= results - 40 ? lessonId : lessons[(Math.floor(n / 300) * 7 + (n % 7)) % lessons.length],
      lesson_title: 'Measured lesson',
      student_username: username,
      student_lrn: username,
      student_name: `Student ${n % 300}`,
      score,
      total_questions: 50,
      answers: JSON.stringify(answers),
      status: 'completed',
      submitted_at: new Date(Date.now() - n * 60_000).toISOString(),
    });
    // Ends as the id of the last result sent, or stays 0 when none are asked for.
    resultId = row.id;
  }
  return { email, teacherId: id, lessonId, resultId };
}

export type Measured = Awaited<ReturnType<typeof fill>>;
