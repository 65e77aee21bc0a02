import { isKnownType } from '../attempts/question-sets';
import { fileNamePart } from '../basics/text';
import { isMap, type Row } from '../basics/wire';
import type { PageType, Question, QuestionPage } from '../question-format/question';
import { parsePage, QUESTION_TYPES } from '../question-format/question-types';
import type { Lesson, LessonVideo } from './lesson';
import { questionDefect } from './question-defects';

/** What every lesson file holds. */
function contentOf(lesson: Lesson & Row) {
  const documents = lesson.documents ?? lesson.materials ?? [];
  return {
    title: lesson.title || '',
    subject: lesson.subject || '',
    description: lesson.description || '',
    videos: lesson.videos ?? [],
    documents,
    materials: documents,
    quizTimer: lesson.quizTimer ?? lesson.quiz_timer ?? 30,
    questions: lesson.questions ?? [],
    questionPages: lesson.questionPages ?? lesson.question_pages ?? [],
  };
}

/** The file behind a lesson's Export button: all of the lesson, to be moved to another device or teacher. */
export const flatLessonFile = (lesson: Lesson) => ({
  ...contentOf(lesson),
  code: lesson.code || '',
  startDate: lesson.startDate || null,
  endDate: lesson.endDate || null,
  aiAssessmentEnabled: Boolean(lesson.aiAssessmentEnabled),
  status: lesson.status || 'published',
});

export const flatLessonFileName = (lesson: Lesson): string => `${lesson.code || 'lesson'}-lesson.json`;

/** What belongs to one teacher's copy of a lesson, not to its content. */
const OWN_FIELDS =
  'id code classroom_code classroomCode startDate start_date endDate end_date createdAt created_at ' +
  'updatedAt updated_at status teacher_id created_by teacherId';

/** Other names of what the content holds already. */
const SECOND_NAMES = 'video_url video_source video_embed_url quiz_timer question_pages';

/** The content alone, in a versioned envelope. */
export function wrappedLessonFile(lesson: Lesson & Row, exportedBy: string, exportedAt: string) {
  const content: Row = {
    ...contentOf(lesson),
    videoUrl: lesson.videoUrl || lesson.video_url || '',
    videoSource: lesson.videoSource || lesson.video_source || '',
    videoEmbedUrl: lesson.videoEmbedUrl || lesson.video_embed_url || '',
  };
  const written = [...Object.keys(content), ...`${OWN_FIELDS} ${SECOND_NAMES}`.split(' ')];
  for (const [name, value] of Object.entries(lesson)) {
    if (!written.includes(name) && value !== null && value !== undefined) content[name] = value;
  }
  return { version: '5.0', exportedAt, exportedBy, lesson: content };
}

export function wrappedLessonFileName(lesson: Lesson, date: string): string {
  const title = fileNamePart(lesson.title || 'lesson').toLowerCase();
  return `Ovrana_Lesson_${title}_${date}.json`;
}

/** The lessons in a file: one, or all that a backup of ended lessons holds. */
export function lessonsInFile(text: string): Row[] {
  const root: unknown = JSON.parse(text.replace(/^\uFEFF/, ''));
  if (root === null) throw new Error('The file is empty.');
  if (!isMap(root)) return [{}];
  if (root.lesson) return [root.lesson as Row];
  const backup = Array.isArray(root.lessons) ? root.lessons.map(entry => entry?.lesson).filter(isMap) : [];
  return backup.length ? backup : [root];
}

export const isLessonRecord = (data: Row, pageLists = ['questionPages']): boolean =>
  Boolean(data.title) && ['questions', ...pageLists].some(name => Array.isArray(data[name]));

type Content = Omit<Lesson, 'id' | 'code' | 'lifelineCredits' | 'lifeline_credits'>;

/** What a file tells of a lesson. Whatever has the wrong form is left out. */
export interface FileLesson extends Content {
  questionPages: QuestionPage[];
  /** the pages and questions that could not be used, and why */
  leftOut: string[];
}

function listOf<Item>(...candidates: unknown[]): Item[] {
  const list = candidates.find(Array.isArray) ?? [];
  return structuredClone(list.filter(isMap)) as Item[];
}

function soundQuestions(list: unknown, pageType: unknown, place: string, leftOut: string[]): Question[] {
  return listOf<Question>(list).filter((question, index) => {
    const defect = questionDefect(question, pageType);
    if (defect) leftOut.push(`Question ${index + 1}${place} ${defect}`);
    return !defect;
  });
}

/** Files written by hand may hold a page's text alone. */
function readFilePage(page: QuestionPage, index: number, leftOut: string[]): QuestionPage[] {
  if (page.type && !isKnownType(page.type)) {
    leftOut.push(`Page ${index + 1} has the unknown type "${page.type}"`);
    return [];
  }
  const questions = soundQuestions(page.questions, page.type, ` of page ${index + 1}`, leftOut);
  const type = (page.type in QUESTION_TYPES ? page.type : 'multiple-choice') as PageType;
  const text = typeof page.questionsText === 'string' ? page.questionsText : '';
  return [
    {
      ...page,
      pageNumber: Number(page.pageNumber) || index + 1,
      questionsText: text,
      questions: listOf(page.questions).length || !text ? questions : parsePage(type, text),
    },
  ];
}

/** The lines that tell the teacher what a file lost on its way in; empty when it lost nothing. */
export function leftOutNote(leftOut: string[]): string {
  if (!leftOut.length) return '';
  const lines = leftOut.slice(0, 10).map(line => `• ${line}`);
  if (leftOut.length > lines.length) lines.push(`• and ${leftOut.length - lines.length} more`);
  return `\n\n⚠️ Left out, because the file is damaged there:\n${lines.join('\n')}`;
}

/** Files made elsewhere can name their documents twice; each importer has its own preference. */
export function readFileLesson(data: Row, preferred: 'documents' | 'materials' = 'documents'): FileLesson {
  const leftOut: string[] = [];
  const pages = listOf<QuestionPage>(data.questionPages, data.question_pages);
  const questionPages = pages.flatMap((page, index) => readFilePage(page, index, leftOut));
  // Beside pages, the flat list only repeats them: it must lose what they lost, and is not reported twice.
  const questions = leftOut.length
    ? []
    : soundQuestions(data.questions, undefined, '', pages.length ? [] : leftOut);
  const minutes = Number.parseInt(data.quizTimer ?? data.quiz_timer, 10);
  const other = preferred === 'documents' ? 'materials' : 'documents';
  return {
    title: String(data.title),
    subject: String(data.subject || ''),
    startDate: data.startDate || data.start_date || null,
    endDate: data.endDate || data.end_date || null,
    quizTimer: minutes >= 0 ? minutes : 30,
    videos: listOf(data.videos),
    documents: listOf(data[preferred], data[other]),
    questions: questions.length ? questions : questionPages.flatMap(page => page.questions),
    questionPages,
    aiAssessmentEnabled: Boolean(data.aiAssessmentEnabled),
    status: data.status === 'draft' || leftOut.length ? 'draft' : 'published',
    leftOut,
  };
}

/** Older files describe a single video beside the lists. */
export function singleVideo({ videoUrl, videoEmbedUrl, videoSource }: Row): LessonVideo[] {
  if (!videoUrl && !videoEmbedUrl) return [];
  const [url, embedUrl] = [videoUrl || '', videoEmbedUrl || ''];
  return [{ title: 'Imported Video', source: videoSource || 'youtube', url, embedUrl }];
}
