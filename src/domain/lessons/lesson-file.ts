import { isKnownType } from '../attempts/question-sets';
import { fileNamePart } from '../basics/text';
import { isMap, type Row } from '../basics/wire';
import type { PageType, Question, QuestionPage } from '../question-format/question';
import { parsePage, QUESTION_TYPES } from '../question-format/question-types';
import type { Lesson, LessonVideo } from './lesson';
import { readFields } from './lesson-fields';
import { questionDefect } from './question-defects';

/** What every lesson file holds. */
function contentOf(lesson: Lesson) {
  const { code, lifelineCredits, title, subject, ...fields } = readFields(lesson);
  const { description = '', videos, documents, questions, questionPages } = lesson;
  return {
    ...{ title, subject, description },
    ...fields,
    videos,
    documents,
    materials: documents,
    questions,
    questionPages: questionPages ?? [],
  };
}

/** The file behind a lesson's Export button: all of the lesson, to be moved to another device or teacher. */
export function flatLessonFile(lesson: Lesson) {
  const { code, startDate, endDate, aiAssessmentEnabled, status } = lesson;
  const { title, subject, description, ...content } = contentOf(lesson);
  return {
    ...{ title, subject, description, code, startDate, endDate },
    ...content,
    aiAssessmentEnabled,
    status,
  };
}

export const flatLessonFileName = (lesson: Lesson): string => `${lesson.code || 'lesson'}-lesson.json`;

/** The content alone, in a versioned envelope: nothing that belongs to one teacher's copy of the lesson. */
export function wrappedLessonFile(lesson: Lesson, exportedBy: string, exportedAt: string) {
  const { id, code, startDate, endDate, createdAt, updatedAt, status, ...others } = lesson;
  const noSingleVideo = { videoUrl: '', videoSource: '', videoEmbedUrl: '' };
  const content = { ...noSingleVideo, ...others, ...contentOf(lesson) };
  return { version: '5.0', exportedAt, exportedBy, lesson: content };
}

export function wrappedLessonFileName(lesson: Lesson, date: string): string {
  const title = fileNamePart(lesson.title || 'lesson').toLowerCase();
  return `Ovrana_Lesson_${title}_${date}.json`;
}

/** One lesson, or all that a backup of ended lessons holds. */
function recordsIn(text: string): Row[] {
  const root: unknown = JSON.parse(text.replace(/^\uFEFF/, ''));
  if (root === null) throw new Error('The file is empty.');
  if (!isMap(root)) return [{}];
  if (root.lesson) return [root.lesson as Row];
  const backup = Array.isArray(root.lessons) ? root.lessons.map(entry => entry?.lesson).filter(isMap) : [];
  return backup.length ? backup : [root];
}

/** What a file tells of a lesson. Whatever has the wrong form is left out. */
export interface FileLesson extends Omit<Lesson, 'id'> {
  questionPages: QuestionPage[];
  /** the pages and questions that could not be used, and why */
  leftOut: string[];
}

/** The lessons in a file, unless it holds something else. The dialog takes more kinds of files. */
export function lessonsInFile(text: string, forDialog = false): FileLesson[] | undefined {
  const lists = ['questions', 'questionPages', ...(forDialog ? ['question_pages'] : [])];
  const records = recordsIn(text);
  const isLesson = (data: Row) => Boolean(data.title) && lists.some(name => Array.isArray(data[name]));
  return records.every(isLesson) ? records.map(data => readFileLesson(data, forDialog)) : undefined;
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

/** Files made elsewhere can name their documents twice, or describe a single video beside the lists. */
export function readFileLesson(data: Row, forDialog = false): FileLesson {
  const leftOut: string[] = [];
  const pages = listOf<QuestionPage>(data.questionPages, data.question_pages);
  const questionPages = pages.flatMap((page, index) => readFilePage(page, index, leftOut));
  // Beside pages, the flat list repeats their questions. Where some were left out, it is made of the pages anew.
  const questions = leftOut.length
    ? []
    : soundQuestions(data.questions, undefined, '', pages.length ? [] : leftOut);
  const videos = listOf<LessonVideo>(data.videos);
  return {
    ...readFields(data),
    startDate: data.startDate || data.start_date || null,
    endDate: data.endDate || data.end_date || null,
    videos: videos.length || !forDialog ? videos : singleVideo(data),
    documents: forDialog ? listOf(data.materials, data.documents) : listOf(data.documents, data.materials),
    questions: questions.length ? questions : questionPages.flatMap(page => page.questions),
    questionPages,
    aiAssessmentEnabled: Boolean(data.aiAssessmentEnabled),
    status: data.status === 'draft' || leftOut.length ? 'draft' : 'published',
    leftOut,
  };
}

function singleVideo({ videoUrl, videoEmbedUrl, videoSource }: Row): LessonVideo[] {
  if (!videoUrl && !videoEmbedUrl) return [];
  const [url, embedUrl] = [videoUrl || '', videoEmbedUrl || ''];
  return [{ title: 'Imported Video', source: videoSource || 'youtube', url, embedUrl }];
}
