import { migrateToMultiPageFormat } from '../attempts/question-sets';
import { fromJson, isMap, listFromJson, type Row } from '../basics/wire';
import type { Question, QuestionPage } from '../question-format/question';
import { LESSON_FIELDS, type LessonFields, readFields } from './lesson-fields';

export interface LessonVideo {
  title: string;
  /** "youtube" or "googledrive"; imported lessons may name others */
  source?: string;
  /** as the teacher typed it */
  url: string;
  /** the id of a YouTube video, the preview page of any other */
  embedUrl?: string;
  [field: string]: unknown;
}

export interface LessonDocument {
  name: string;
  /** "pdf", "word", "powerpoint", "excel", "image", "text" or "other" */
  type?: string;
  source?: string;
  url: string;
  embedUrl?: string;
  [field: string]: unknown;
}

/** A lesson in memory. Fields of imported lessons that the editor doesn't know travel along. */
export interface Lesson extends LessonFields {
  id: number;
  startDate: string | null;
  endDate: string | null;
  videos: LessonVideo[];
  documents: LessonDocument[];
  questions: Question[];
  questionPages: QuestionPage[] | null;
  aiAssessmentEnabled: boolean;
  status: 'published' | 'draft';
  createdAt?: string;
  updatedAt?: string;
  /** what the preparation of a student's question set keeps on the lesson */
  _originalQuestionPages?: QuestionPage[];
  _masterPreparedPages?: QuestionPage[];
  /** the row of the running attempt */
  _resultId?: number | string | null;
  /** on a lesson that a student has entered: the code as the platform has it, from which question sets are drawn */
  classroom_code?: string;
  /** on a lesson that a student has entered */
  teacherId?: number;
  /** only files made elsewhere have one */
  description?: string;
  /** the lesson for visitors, which no platform knows */
  isDemo?: boolean;
}

/** Lessons of old have one flat list of questions, which is shown as one page. */
export function pagesOf({
  questionPages,
  questions,
}: Pick<Lesson, 'questionPages' | 'questions'>): QuestionPage[] {
  if (questionPages?.length) return questionPages;
  return questions?.length ? [{ pageNumber: 1, type: questions[0].type, questions }] : [];
}

/** What is graded, in the order of the pages; the flat list counts only for a lesson without pages. */
export function questionItems(lesson: Pick<Lesson, 'questionPages' | 'questions'>): Question[] {
  const pages = lesson.questionPages;
  if (!pages?.length) return lesson.questions ?? [];
  return pages.flatMap(page => page?.questions ?? []);
}

/** Older rows keep a plain list of documents in place of videos and documents. */
function readMaterials(value: unknown): { videos: LessonVideo[]; documents: LessonDocument[] } {
  const materials = fromJson(value);
  if (Array.isArray(materials)) return { videos: [], documents: materials };
  const { videos, documents } = isMap(materials) ? materials : {};
  if (!videos || !documents) return { videos: [], documents: [] };
  return { videos: listFromJson(videos), documents: listFromJson(documents) };
}

/** A row of the teacher's lesson list. */
export function readLesson(row: Row): Lesson {
  return {
    id: row.id,
    ...readFields(row),
    ...readMaterials(row.materials),
    startDate: row.start_date || row.startDate || null,
    endDate: row.end_date || row.endDate || null,
    questions: listFromJson(row.questions),
    questionPages: listFromJson(row.question_pages || row.questionPages),
    aiAssessmentEnabled: Boolean(row.ai_assessment_enabled),
    status: row.status || 'published',
    createdAt: row.created_at || row.createdAt,
    updatedAt: row.updated_at || row.updatedAt,
  };
}

/** The lesson that a student signs in to. It has no time limit unless the row names one. */
export function readLessonForStudent(row: Row, typedCode = ''): Lesson {
  const lesson = readLesson(row);
  const { questions, questionPages } = lesson;
  return {
    ...lesson,
    code: (lesson.code || typedCode).toUpperCase(),
    classroom_code: row.classroom_code,
    teacherId: row.teacher_id ?? row.teacherId,
    quizTimer: Number(row.quiz_timer) || 0,
    questionPages: questionPages?.length ? questionPages : migrateToMultiPageFormat(questions),
  };
}

/** A code as the platform has it. A student's `code` is in capitals, and could be another lesson's. */
export const exactCode = ({ classroom_code, code }: Lesson): string => String(classroom_code || code);

const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** The body that creates or updates the lesson on the platform. */
export function lessonPayload(lesson: Lesson, teacherId: number, write: 'create' | 'update' = 'create') {
  const now = new Date().toISOString();
  return {
    ...Object.fromEntries(LESSON_FIELDS.map(([name, { column, read }]) => [column, read(lesson[name])])),
    start_date: lesson.startDate || null,
    end_date: lesson.endDate || null,
    videos: list(lesson.videos),
    materials: list(lesson.documents),
    questions: list(lesson.questions),
    question_pages: list(lesson.questionPages),
    ai_assessment_enabled: lesson.aiAssessmentEnabled ? 1 : 0,
    status: lesson.status || 'published',
    teacher_id: teacherId,
    ...(write === 'create'
      ? { created_at: lesson.createdAt || now }
      : { updated_at: lesson.updatedAt || now }),
  };
}
