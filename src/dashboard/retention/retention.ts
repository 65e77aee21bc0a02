import { readJson, readKey, writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { confirmedTime } from '../../core/platform-time';
import { retryImport } from '../../core/retry-import';
import { storage } from '../../core/store';
import { DAY_MS, isDueForDeletion } from '../../domain/basics/dates';
import { messageOf } from '../../domain/basics/errors';
import type { Lesson } from '../../domain/lessons/lesson';
import { hideDialog } from '../../ui/dialogs/dialog';
import { reloadResults } from '../results/reload-results';

const isDue = (lesson: Lesson) => isDueForDeletion(lesson, confirmedTime());

/** Lessons that ended 15 days ago and have results go only once their teacher has been offered a backup. */
export const LessonRetention = {
  expiredLessons: [] as Lesson[],
  isProcessing: false,

  /** Most days there is nothing to offer, and nothing more is fetched. */
  async check(): Promise<void> {
    if (this.isProcessing || !this.lessonsToOffer().length) return;
    try {
      await reloadResults();
      this.expiredLessons = this.lessonsToOffer();
      if (this.expiredLessons.length) await this.showModal();
    } catch (error) {
      console.warn('⚠️ Ended lessons stay: their backup can’t be offered now', messageOf(error));
    }
  },

  lessonsToOffer(): Lesson[] {
    const due = storage.lessons.filter(isDue);
    if (!due.length) return due;
    const dismissedAt = Date.parse(readKey('localStorage', TEACHER_KEYS.retentionLastCheck) ?? '');
    // `dismissedAt` lies in the future if the device's clock was ahead then. That must not put the offer off for years.
    const isRecent = Math.abs(Date.now() - dismissedAt) < DAY_MS;
    const dismissed = isRecent ? this.getDismissedIds() : [];
    return due.filter(({ id }) => !dismissed.includes(String(id)));
  },

  async showModal(): Promise<void> {
    const { offerBackup } = await retryImport(() => import('./backup'));
    // The code may have taken long to arrive, and she be writing a lesson. The lessons section offers the backup again.
    if (!document.querySelector('.modal.active, .loading-overlay.active')) offerBackup(this.expiredLessons);
  },

  /** The lessons listed are offered again after a day. */
  closeModal(): void {
    hideDialog(document.getElementById('lesson-retention-modal'));
    const listed = this.expiredLessons.map(({ id }) => String(id));
    const dismissed = new Set([...this.getDismissedIds(), ...listed]);
    writeKey('localStorage', TEACHER_KEYS.retentionDismissed, JSON.stringify([...dismissed]));
    writeKey('localStorage', TEACHER_KEYS.retentionLastCheck, new Date().toISOString());
  },

  async downloadAndDelete(): Promise<void> {
    if (this.isProcessing || !this.expiredLessons.length) return;
    this.isProcessing = true;
    const outcome = await retryImport(() => import('./backup'))
      .then(({ backUpAndDelete }) => backUpAndDelete(this.expiredLessons))
      .finally(() => {
        this.isProcessing = false;
      });
    if (!outcome) return;
    this.closeModal();
    this.expiredLessons = [];
    alert(outcome);
  },

  getDismissedIds(): string[] {
    const ids = readJson<string[]>('localStorage', TEACHER_KEYS.retentionDismissed);
    return Array.isArray(ids) ? ids : [];
  },
};

export const closeRetentionModal = (): void => LessonRetention.closeModal();
export const downloadAndDeleteExpiredLessons = (): Promise<void> => LessonRetention.downloadAndDelete();
