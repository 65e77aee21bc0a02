import { page } from '../../core/page';
import type { Lesson, LessonDocument, LessonVideo } from '../../domain/lessons/lesson';
import type { Question, QuestionPage } from '../../domain/question-format/question';
import { documentList } from './materials/documents';
import { videoList } from './materials/videos';

/** What the last file brought into the dialog */
const NO_IMPORT = {
  importedVideos: null as LessonVideo[] | null,
  importedQuestionPages: null as QuestionPage[] | null,
  importedQuestions: null as Question[] | null,
  importedMaterials: null as LessonDocument[] | null,
  importedLessonExtras: null as Record<string, unknown> | null,
};

/** What the lesson dialog works on. Its fields hold the rest. */
export const editor = {
  /** the lesson open for editing; none while the dialog holds a new one */
  editingLessonId: null as number | null,
  currentEditingLesson: null as Lesson | null,
  ...NO_IMPORT,
};

export const forgetImport = (): unknown => Object.assign(editor, NO_IMPORT);

for (const name of Object.keys(editor) as (keyof typeof editor)[]) {
  Object.defineProperty(page, name, {
    configurable: true,
    get: () => editor[name],
    set: value => Object.assign(editor, { [name]: value }),
  });
}

/** For page scripts, which find the entry added last by its number. */
const counts = {
  videoCounter: videoList.lastNumber,
  documentCounter: documentList.lastNumber,
  totalPages: () => document.querySelectorAll('.assessment-page').length,
  currentPageNumber: () =>
    Number(document.querySelector<HTMLElement>('.assessment-page.active')?.dataset.page ?? 1),
};
for (const [name, get] of Object.entries(counts))
  Object.defineProperty(page, name, { configurable: true, get });
