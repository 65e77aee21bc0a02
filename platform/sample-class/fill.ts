import { randomBytes } from 'node:crypto';
import { DAY_MS, lessonFieldValue } from '../../src/domain/basics/dates';
import { byCharacters } from '../../src/domain/basics/order';
import { type Lesson, lessonPayload } from '../../src/domain/lessons/lesson';
import { convertDocumentToEmbed, extractYouTubeId } from '../../src/domain/links';
import type { QuestionPage } from '../../src/domain/question-format/question';
import { flatList, parsePage } from '../../src/domain/question-format/question-types';
import { findLesson, lessonRow, sentLesson } from '../api/lessons';
import { teacherOf } from '../api/teachers';
import type { Accounts } from '../hosted/accounts';
import { hashed } from '../passwords';
import type { Records } from '../records';
import { attempt } from './attempts';
import { addLaboratory, SAMPLE_LAB_CODE } from './laboratory';
import { earthquakes } from './lessons/earthquakes';
import { fractions } from './lessons/fractions';
import { planets } from './lessons/planets';
import { revolution } from './lessons/revolution';
import { verbs } from './lessons/verbs';
import { students, teacher } from './people';
import type { SampleLesson } from './sample-lesson';

/** How many of the class have finished each lesson, and how many are taking it right now. */
const progress: [lesson: SampleLesson, finished: number, running: number][] = [
  [revolution, 27, 0],
  [planets, 18, 3],
  [earthquakes, 11, 2],
  [fractions, 6, 1],
  [verbs, 0, 0],
];

/** A date as the lesson editor writes it, on the clock of Philippine schools. */
function schoolDate(now: number, days: number | undefined, time: string): string | null {
  if (days === undefined) return null;
  return `${lessonFieldValue(new Date(now + days * DAY_MS)).slice(0, 10)}T${time}`;
}

function samplePages({ pages }: SampleLesson): QuestionPage[] {
  return pages.map(({ type, text }, index) => ({
    pageNumber: index + 1,
    type,
    questionsText: text,
    questions: parsePage(type, text),
  }));
}

/** As the lesson editor would save it. */
function addLesson(records: Records, sample: SampleLesson, teacherId: number, now: number) {
  const { code, starts, ends, videos = [], documents = [] } = sample;
  const questionPages = samplePages(sample);
  const lesson: Lesson = {
    ...sample,
    id: 0,
    startDate: schoolDate(now, starts, '07:00'),
    endDate: schoolDate(now, ends, '17:00'),
    videos: videos.map(video => ({ ...video, source: 'youtube', embedUrl: extractYouTubeId(video.url) })),
    documents: documents.map(document => {
      const embedUrl = convertDocumentToEmbed(document.url, 'googledrive');
      return { ...document, type: 'other', source: 'googledrive', embedUrl };
    }),
    quizTimer: sample.minutes,
    lifelineCredits: 5,
    questions: flatList(questionPages),
    questionPages,
    aiAssessmentEnabled: false,
    createdAt: new Date(now + ((starts ?? 0) - 1) * DAY_MS).toISOString(),
  };
  const row = lessonRow(lessonPayload(lesson, teacherId));
  records.insert('lessons', { ...row, classroom_code: code, teacher_id: teacherId });
  return sentLesson(findLesson(records, code)!);
}

/** Fills empty records with a class in the middle of its school year. */
async function fill(records: Records, accounts: Accounts, password: string): Promise<void> {
  const now = Date.now();
  const passwordHash = await hashed(password);
  const { email, ...profile } = teacher;

  // All or nothing: a first start that is interrupted begins anew.
  records.db.transaction(() => {
    const user = accounts.create(email, passwordHash, profile, true);
    const teacherId = Number(teacherOf(records, email, { ...profile, supabaseId: user.id }).id);
    for (const { username, fullName, gradeLevel, section } of students) {
      records.insert('students', {
        username,
        full_name: fullName,
        grade_level: gradeLevel,
        section,
        email: '',
        teacher_id: teacherId,
        created_at: new Date(now - 60 * DAY_MS).toISOString(),
      });
    }
    const attempts = progress.flatMap(([lesson, finished, running], turn) => {
      const row = addLesson(records, lesson, teacherId, now);
      // The first student stays free to try the lessons; the others take turns in being the slow ones.
      const others = students.slice(1);
      const order = [...others.slice(turn * 4), ...others.slice(0, turn * 4)];
      return order.slice(0, finished + running).map((student, place) => {
        const state = { running: place >= finished, essaysScored: lesson === revolution };
        return attempt(lesson, row, student, state, now);
      });
    });
    attempts.sort((a, b) => byCharacters(String(a.start_time), String(b.start_time)));
    for (const row of attempts) records.insert('results', { ...row, created_at: row.start_time });
    addLaboratory(records, teacherId);
  })();
}

/** Makes the sample class where nothing has been recorded yet, and tells how to sign in to it. */
export async function sampleClass(records: Records, accounts: Accounts) {
  const isNew = !records.one('SELECT 1 FROM teachers');
  const chosen = process.env.OVRANA_TEACHER_PASSWORD;
  const password = chosen || (isNew ? randomBytes(5).toString('hex') : undefined);
  if (isNew) await fill(records, accounts, password!);

  const user = accounts.byEmail(teacher.email);
  if (!user) return undefined;
  if (chosen && !isNew) records.update('users', user.id, { password: await hashed(chosen) });
  const [{ username, fullName }] = students;
  return {
    // Known only while it is being set.
    teacher: { email: teacher.email, password },
    student: { code: planets.code, labCode: SAMPLE_LAB_CODE, username, name: fullName },
  };
}
