/*
 * Gathers the lesson functions into one object and publishes it, so that code elsewhere reaches
 * them through the shared page object, as the card's buttons do with page.editLesson, and need not
 * import them. The type of that object is merged into the page's own type, which keeps callers
 * checked by the compiler. Importing this module is what sets it all going: it publishes the
 * object and registers two handlers, one for closed dialogs and one for loaded data.
 */
import './lessons.css';
import { onLessonsAndResultsLoaded } from '../core/class-data/load-data';
import { publish } from '../core/page';
import { convertDocumentToEmbed, convertGoogleDriveToEmbed, convertVideoToEmbed } from '../domain/links';
import * as parsers from '../domain/question-format/parsers';
import { getAssessmentTypeName } from '../domain/question-format/question';
import { onModalsClosed } from '../ui/dialogs/dialog';
import { autoDeleteExpiredLessons, deleteLesson } from './delete-lesson';
import {
  clearLessonAutoSave,
  collectLessonFormData,
  initializeLessonAutoSave,
  loadLessonAutoSave,
  restoreLessonFormData,
  saveLessonAutoSave,
} from './editor/draft';
import { continueLessonDraft, editLesson } from './editor/edit-lesson';
import { leaveLessonEditor, resetLessonEditor, showAddLessonModal } from './editor/editor';
import { documentList } from './editor/materials/documents';
import { toggleVideoInput, toggleVideoSourceInput, videoList } from './editor/materials/videos';
import {
  addNewPage,
  createPageContent,
  populateImportedAssessmentPages,
  removePage,
  renumberPages,
  switchAssessmentTab,
  switchAssessmentType,
  switchPage,
  updateRemoveButtons,
} from './editor/questions/page-builder';
import * as previews from './editor/questions/previews';
import { copySampleFormat } from './editor/questions/sample-format';
import { generateUniqueClassroomCode } from './editor/saving/classroom-code';
import { showNextMissing } from './editor/saving/missing-fields';
import { addLesson, chooseLessonVersion, createLesson, saveLessonAsDraft } from './editor/saving/save-lesson';
import { exportLessonJSON, exportLessonToJSON } from './files/export-lesson';
import { importLesson } from './files/import-into-editor';
import * as importing from './files/import-lessons';
import * as grid from './lessons-grid';
import { saveLessonToCloud, updateLessonInCloud } from './unsent-lessons';

/**
 * The keys are the names callers use, so renaming one breaks page.name calls elsewhere. The four
 * spread modules contribute each of their exports, which means a new export there becomes a page
 * operation with no change here. Where two entries share a name, the later one wins.
 */
const actions = {
  // The dialog
  showAddLessonModal,
  resetLessonEditor,
  leaveLessonEditor,
  showNextMissing,
  generateUniqueClassroomCode,
  initializeLessonAutoSave,
  saveLessonAutoSave,
  loadLessonAutoSave,
  collectLessonFormData,
  restoreLessonFormData,
  clearLessonAutoSave,
  // Its materials
  addVideoField: videoList.add,
  removeVideoField: videoList.remove,
  toggleVideoSourceInput,
  toggleVideoInput,
  getVideos: videoList.complete,
  displayImportedVideosInUI: videoList.show,
  addDocumentField: documentList.add,
  removeDocumentField: documentList.remove,
  getDocuments: documentList.complete,
  displayImportedMaterialsInUI: documentList.show,
  convertGoogleDriveToEmbed,
  convertDocumentToEmbed,
  convertVideoToEmbed,
  // Its questions
  addNewPage,
  createPageContent,
  switchPage,
  removePage,
  renumberPages,
  updateRemoveButtons,
  switchAssessmentType,
  switchAssessmentTab,
  getAssessmentTypeName,
  populateImportedAssessmentPages,
  copySampleFormat,
  ...previews,
  ...parsers,
  // Lessons
  ...grid,
  addLesson,
  saveLessonAsDraft,
  createLesson,
  chooseLessonVersion,
  saveLessonToCloud,
  updateLessonInCloud,
  editLesson,
  continueLessonDraft,
  deleteLesson,
  autoDeleteExpiredLessons,
  exportLessonJSON,
  exportLessonToJSON,
  importLesson,
  ...importing,
};

type Actions = typeof actions;
declare module '../core/page' {
  // An interface can be merged into another module's declaration and a type alias cannot, hence
  // the empty body that only extends.
  interface PageOperations extends Actions {}
}

publish(actions);
onModalsClosed(resetLessonEditor);
// Waits for the results as well as the lessons, because a lesson with results is treated
// differently once it has ended.
onLessonsAndResultsLoaded(autoDeleteExpiredLessons);
