import { readKey, writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { page } from '../../core/page';
import { serverNow } from '../../core/platform-time';
import { storage } from '../../core/store';
import { lessonEnd } from '../../domain/basics/dates';
import { showNotification } from './notifications';

const EVERY_MS = 5 * 60_000;
const AHEAD_MS = 24 * 60 * 60_000;

/** Tells once a day that lessons are about to end. */
export function checkDeadlines(): void {
  const today = new Date().toDateString();
  if (readKey('localStorage', TEACHER_KEYS.lastDeadlineNotified) === today) return;
  const ending = storage.lessons.filter(lesson => {
    const msLeft = (lessonEnd(lesson)?.getTime() ?? 0) - serverNow();
    return msLeft > 0 && msLeft <= AHEAD_MS;
  });
  if (!ending.length) return;
  writeKey('localStorage', TEACHER_KEYS.lastDeadlineNotified, today);
  showNotification('⚠️ Lessons Expiring Soon', `${ending.length} lesson(s) will expire within 24 hours.`);
}

let notificationInterval: ReturnType<typeof setInterval> | undefined;
/** Whether somebody has used the page lately. At midnight, an open page would show the day's notice to nobody. */
let isInUse = false;

const noteUse = () => {
  isInUse = true;
};

const checkIfInUse = () => {
  if (isInUse) page.checkDeadlines();
};

export function startDeadlineNotifications(): void {
  clearInterval(notificationInterval);
  noteUse();
  for (const sign of ['pointerdown', 'keydown']) document.addEventListener(sign, noteUse);
  notificationInterval = setInterval(() => {
    checkIfInUse();
    isInUse = false;
  }, EVERY_MS);
  page.checkDeadlines();
}

// As the page starts it has no lessons yet.
document.addEventListener('class-data-loaded', checkIfInUse);
