import { readJson, readKey, removeKey, writeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { storage } from '../core/store';
import type { LabAssessment } from '../domain/laboratory/assessment';
import { readProgressStore, type StepProgress } from '../domain/laboratory/progress';
import { type Id, type LabAccess, readAccess } from '../domain/laboratory/records';
import type { Topic } from '../domain/laboratory/topic';
import { DEFAULT_ROOT } from './facade';

export const state = {
  currentTopic: null as Topic | null,
  currentStep: 0,
  /** by topic id */
  progress: {} as Record<string, StepProgress>,
  /** the ticks of a teacher's preview on a device that holds a student's admission; never stored */
  previewProgress: {} as Record<string, StepProgress>,
  labAccess: null as LabAccess | null,
  rootId: DEFAULT_ROOT,
  teacherMode: false,
  exploreLabCodeId: null as Id | null,
  currentLabAssessment: null as LabAssessment | null,
};

/** Tells teachers apart; null when none is signed in. The id alone would not: a made-up one is replaced later. */
export function signedInTeacher(): string | null {
  const teacher = storage.currentTeacher;
  return teacher?.id ? teacher.email || String(teacher.id) : null;
}

/** The admission that counts: none while a teacher is signed in, so that a preview never acts for a student. */
export const studentAccess = (): LabAccess | null => (signedInTeacher() ? null : state.labAccess);

/** The device's ticks and links are then a student's, and the preview must leave them alone. */
export const isPreviewOnStudentDevice = (): boolean => Boolean(signedInTeacher() && state.labAccess);

/** Replaces memory by what the device has stored. Where it has nothing, memory stands. */
export function loadStores(): void {
  const isStored = (key: string) => readKey(localStorage, key) !== null;
  if (isStored(KEYS.labProgress))
    state.progress = readProgressStore(readJson(localStorage, KEYS.labProgress));
  if (isStored(KEYS.labAccess)) state.labAccess = readAccess(readJson(localStorage, KEYS.labAccess));
  // The admission's copy dates from the entry; the progress store has every change since.
  if (state.labAccess) state.progress[state.labAccess.topic_id] ??= { ...state.labAccess.step_progress };
}

export function saveProgress(): void {
  writeKey(localStorage, KEYS.labProgress, JSON.stringify(state.progress));
}

export function setLabAccess(access: LabAccess | null): void {
  state.labAccess = access;
  // Removed first: after a refused write, the previous student's admission must not be read back.
  removeKey(localStorage, KEYS.labAccess);
  if (access) writeKey(localStorage, KEYS.labAccess, JSON.stringify(access));
}
