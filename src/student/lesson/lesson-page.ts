import { page } from '../../core/page';
import { handedInResult } from '../../core/session/handed-in-result';
import { isOtherLessonAsked } from '../../core/session/lesson-in-address';
import { pauseSaving } from '../../core/session/save-session';
import { currentSession, isClosedToStudent, LESSON_ENDED, timeLeft } from '../../core/session/session';
import { parseStartTimeMs } from '../../domain/basics/dates';
import type { Lesson } from '../../domain/lessons/lesson';
import { findById, setShown, updateElementText } from '../../ui/elements';
import { focusHeading } from '../../ui/focus-heading';
import { loadMaterials } from './materials';
import { showDocumentTakeAssessmentButton, showTakeAssessmentButtonBelowVideo } from './next-step';

/** The last student's results, question screen and next step may still stand here. */
function prepareScreen(lesson: Lesson): void {
  const { student, assessmentStarted, showingResults } = currentSession;
  document.querySelector('#student-lesson-page .lesson-header')?.toggleAttribute('hidden', false);
  updateElementText('student-name-display', student?.name || 'Student');
  updateElementText('lesson-title', lesson.title);
  setShown('student-name-display', true);
  for (const id of ['video-section', 'video-complete-section', 'materials-section', 'results-section']) {
    setShown(id, false);
  }
  for (const id of ['video-take-assessment-btn', 'document-take-assessment-btn', 'expired-lesson-message']) {
    findById(id)?.remove();
  }
  const codeField = findById<HTMLInputElement>('classroom-code');
  // A code that was filled in is there again after the logout. The next student would be in last week's lesson.
  if (codeField?.defaultValue && !lesson.isDemo && !isOtherLessonAsked(lesson))
    codeField.defaultValue = lesson.code;
  const busy = Boolean(assessmentStarted || showingResults);
  if (!assessmentStarted) setShown('assessment-section', false);
  document.body.classList.toggle('in-assessment', busy);
  setShown('navbar-logout-btn', !busy);
}

function openForStudy(lesson: Lesson): void {
  const videos = lesson.videos ?? [];
  const documents = lesson.documents ?? [];
  updateElementText('lesson-status', videos.length ? 'Watching Video...' : 'Ready for Assessment');
  setShown('video-section', videos.length > 0);
  focusHeading(document.querySelector('.lesson-header'));
  if (documents.length) loadMaterials(documents);
  if (videos.length) {
    currentSession.videos = videos;
    page.loadVideoCarousel(0);
    showTakeAssessmentButtonBelowVideo();
  } else showDocumentTakeAssessmentButton();
}

/** Puts the questions back on screen, or hands in what was answered before the time ran out. */
function continueAttempt(): void {
  currentSession.quizStartTime = parseStartTimeMs(currentSession.quizStartTime);
  if (timeLeft()) page.restoreAssessment();
  else page.autoSubmitQuiz();
}

/** Opens the lesson for the student of the session, whatever state the attempt is in. */
export function loadLessonPage(): void {
  pauseSaving(false);
  const session = currentSession;
  const { student, lesson, completedResult, showingResults } = session;
  if (!student || !lesson) {
    page.showLanding();
    return;
  }
  const isClosed = isClosedToStudent(lesson);
  const isKnown = isClosed || (showingResults && completedResult?.lessonCode === lesson.code);
  const result = (isKnown && completedResult) || handedInResult();
  const isRunning = session.assessmentStarted && session.quizStartTime;
  // The unfinished test that went before the link's lesson has been reset, or is gone with its own.
  if (!result && !isRunning && isOtherLessonAsked(lesson)) {
    page.showStudentLogin();
    return;
  }
  if (isClosed && !result) {
    page.refuseStudent(LESSON_ENDED);
    return;
  }
  page.showPage('student-lesson-page');
  prepareScreen(lesson);
  if (result) page.showResults(result, isClosed || Boolean(session.lessonExpired));
  else if (isRunning) continueAttempt();
  else openForStudy(lesson);
}
