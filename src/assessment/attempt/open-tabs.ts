import { removeKey } from '../../core/device/browser-storage';
import { type DashboardMessage, DEVICE_CHANNEL, listen, post } from '../../core/device/channel';
import { KEYS } from '../../core/device/storage-keys';
import { page } from '../../core/page';
import { currentSession, isAssessmentInProgress } from '../../core/session/session';
import { wipe } from '../../core/session/wipe';
import { hideLoading } from '../../ui/waiting/busy';

let opening = { session: currentSession, at: 0 };
let isListening = false;

/** Tabs share the device's id and its store, so two of them would overwrite each other's answers. */
function leaveForNewerTab({ type, studentLrn, lessonId, openedAt }: DashboardMessage): void {
  const { student, lesson } = currentSession;
  const isNewer = opening.session === currentSession && Number(openedAt) > opening.at;
  if (type !== 'attempt_opened' || !isNewer || !isAssessmentInProgress()) return;
  if (studentLrn !== student?.lrn || lessonId !== lesson?.id) return;
  wipe('otherTab');
  hideLoading();
  page.showPage('student-login-page');
  // Once the other tab is closed, a reload of this one goes on with the attempt.
  removeKey('sessionStorage', KEYS.session);
  page.showStudentLoginError('This assessment is open in another tab.', true);
}

/** Tells the browser's other tabs that the attempt is open here now; the newest one keeps it. */
export function announceAttempt(): void {
  const { student, lesson } = currentSession;
  if (opening.session !== currentSession) opening = { session: currentSession, at: 0 };
  opening.at ||= Date.now();
  if (!isListening) listen(DEVICE_CHANNEL, leaveForNewerTab);
  isListening = true;
  const attempt = { studentLrn: student?.lrn, lessonId: lesson?.id, openedAt: opening.at };
  post({ type: 'attempt_opened', ...attempt }, DEVICE_CHANNEL);
}
