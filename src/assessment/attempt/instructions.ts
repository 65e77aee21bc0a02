/*
 * Shows the rules before an attempt and lets it start once they are confirmed. Opening the dialog
 * draws the lesson's figures, clears the checkbox and locks the start button; each toggle then
 * sets the lock anew, and starting reads the checkbox once more. The confirmation lives in that
 * checkbox alone.
 */
import lock from 'icon:lock';
import play from 'icon:play';
import { render } from 'lit-html';
import { canKeepScreenOn } from '../../core/device/screen-lock';
import { page } from '../../core/page';
import { isLessonExpired } from '../../core/platform-time';
import { renewLesson } from '../../core/session/renew-lesson';
import { currentSession, SUBMISSIONS_CLOSED } from '../../core/session/session';
import { type Lesson, questionItems } from '../../domain/lessons/lesson';
import { hideDialog, showDialog } from '../../ui/dialogs/dialog';
import { field, findById, updateElementText } from '../../ui/elements';
import { showToastNotification } from '../../ui/messages';
import { prepareStudentQuestionPages } from './question-sets';

const acknowledgement = () => findById('ai-ack-checkbox') as HTMLInputElement | null;

/**
 * Types keep the order of their first question and appear once: 'fill-in', 'essay', 'fill-in'
 * gives “Fill In, Essay”. Where no question names a type, the text falls back to “Multiple
 * Choice”.
 */
function typeNames(lesson: Lesson): string {
  const types = new Set(questionItems(lesson).map(({ type }) => type));
  const names = [...types]
    .filter(Boolean)
    .map(type => type.replaceAll('-', ' ').replace(/\b\w/g, letter => letter.toUpperCase()));
  return names.join(', ') || 'Multiple Choice';
}

function showFigures(lesson: Lesson): void {
  // Has to come first: it installs the student's set on the lesson, and the counts below are read
  // from the lesson.
  prepareStudentQuestionPages(lesson);
  // A limit of 0 reads “No limit”, like a missing one.
  updateElementText('quiz-time-display', lesson.quizTimer ? `${lesson.quizTimer} min` : 'No limit');
  updateElementText('quiz-questions-count', questionItems(lesson).length);
  updateElementText('quiz-pages-count', lesson.questionPages?.length ?? 1);
  updateElementText('quiz-types-display', typeNames(lesson));
}

/** Opens the rules, with the figures of what this very student will get. */
export function showAssessmentInstructions(): void {
  const session = currentSession;
  const { lesson, student } = session;
  const dialog = findById('assessment-instructions-modal');
  if (!lesson || !dialog) return;
  if (isLessonExpired(lesson)) {
    page.refuseStudent(SUBMISSIONS_CLOSED, showAssessmentInstructions);
    return;
  }
  showFigures(lesson);
  // The rules can be read while the lesson is looked up again.
  void renewLesson(session).then(() => {
    // Compared by identity, so the figures are drawn again only for a new lesson object. Checkbox
    // and button stay untouched, and a confirmation given meanwhile still counts.
    if (session.lesson && session.lesson !== lesson) showFigures(session.lesson);
  });
  void canKeepScreenOn().then(can => findById('dark-screen-rule')?.toggleAttribute('hidden', can));
  const box = acknowledgement();
  // A tick from an earlier opening would otherwise contradict the button, which is locked again
  // below.
  if (box) box.checked = false;
  updateElementText('assessment-owner-name', student?.name || student?.lrn || '');
  findById('assessment-owner')?.toggleAttribute('hidden', Boolean(lesson.isDemo));
  lockStartAssessmentButton(true);
  showDialog(dialog);
}

export function closeAssessmentInstructions(): void {
  hideDialog(findById('assessment-instructions-modal'));
}

/** A shared computer can still be signed in for the last student, and one wrong digit opens a classmate's lesson. */
export function leaveToOwner(): void {
  closeAssessmentInstructions();
  // The logout resets the form to it.
  field('classroom-code').defaultValue = currentSession.lesson!.code;
  void page.studentLogout();
}

export function lockStartAssessmentButton(locked: boolean): void {
  const button = findById('modal-start-assessment-btn') as HTMLButtonElement | null;
  const icon = findById('start-btn-icon');
  // Without the icon the button is left as it is, too.
  if (!button || !icon) return;
  button.disabled = locked;
  render(locked ? lock : play, icon);
  updateElementText('start-btn-label', locked ? 'Confirm Rules to Start' : 'Start Assessment');
}

export function toggleAssessmentAck(): void {
  // A missing checkbox counts as not confirmed and keeps the button locked.
  lockStartAssessmentButton(!acknowledgement()?.checked);
}

export function tryStartAssessment(): void {
  // Asks the checkbox, not the button's lock, so a call from elsewhere can't skip the rules
  // either.
  if (acknowledgement()?.checked) {
    // A reminder to confirm the rules would stand over the first question.
    findById('ovrana-toast-notification')?.remove();
    void page.startAssessment();
    return;
  }
  showToastNotification('🔒 Please confirm you have read the rules first.');
  acknowledgement()?.focus();
}
