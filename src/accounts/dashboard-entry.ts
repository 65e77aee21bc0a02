import { delay } from '../core/delay';
import { removeKey, writeKey } from '../core/device/browser-storage';
import { tendGuests } from '../core/device/guests';
import { openRecordsOf } from '../core/device/owners';
import { KEYS } from '../core/device/storage-keys';
import { sendUnsent } from '../core/outbox/outbox';
import { page } from '../core/page';
import { saveSession } from '../core/session/save-session';
import { storage, teacherLife } from '../core/store';
import { byId } from '../ui/elements';
import { hideLoading, showLoading } from '../ui/waiting/busy';

const RETENTION_CHECK_MS = 2000;
/** A big school's results take minutes on a weak line, and much of the dashboard can be used without them. */
const PATIENCE_MS = 10_000;

function refuse(): void {
  hideLoading();
  page.showLanding();
}

/**
 * New tabs open for the teacher whose dashboard was last looked at, also after a pupil has handed in or logged out
 * in another tab, as when she tries her lesson.
 */
function nameTeacherOfDevice(): void {
  const teacher = storage.currentTeacher;
  if (document.hidden || !teacher?.id) return;
  writeKey('localStorage', KEYS.teacherSession, JSON.stringify(teacher));
  removeKey('localStorage', KEYS.loggedOut);
}

let isListening = false;

function listenOnce(): void {
  if (isListening) return;
  isListening = true;
  page.setupTeacherDashboardListener();
  document.addEventListener('visibilitychange', nameTeacherOfDevice);
}

/** Opens the dashboard of the signed-in teacher and loads their classes. */
export async function showTeacherDashboard(section = 'overview'): Promise<void> {
  showLoading('Loading dashboard...');
  const teacher = storage.currentTeacher;
  if (!teacher?.id) return refuse();
  if (!Number.isInteger(teacher.id) || teacher.id < 1) {
    storage.currentTeacher = null;
    removeKey('sessionStorage', KEYS.session);
    return refuse();
  }

  openRecordsOf(teacher.email || String(teacher.id));
  void tendGuests();
  page.showPage('teacher-dashboard-page');
  byId('teacher-name-display').textContent = teacher.name;
  saveSession();
  const loading = page.loadAllData(true);
  await teacherLife.during(Promise.race([loading, delay(PATIENCE_MS)]));

  // What waits for this teacher could not be sent while nobody was signed in.
  void sendUnsent();
  page.dashboardSync.initialize();
  hideLoading();
  listenOnce();
  page.updateDashboardStats();
  void page.showDashboardSection(section);
  await loading;
  if (page.LessonRetention) setTimeout(() => void page.LessonRetention.check(), RETENTION_CHECK_MS);
}
