import { readJson, readKey, removeKey, writeKey } from '../core/device/browser-storage';
import { nameStudioOwner } from '../core/device/owners';
import { KEYS } from '../core/device/storage-keys';
import { storage } from '../core/store';
import type { LabAssessment } from '../domain/laboratory/assessment';
import { readProgressStore, type StepProgress } from '../domain/laboratory/progress';
import { type Id, type LabAccess, readAccess } from '../domain/laboratory/records';
import type { Topic } from '../domain/laboratory/topic';
import { DEFAULT_ROOT } from './facade';

interface LabEngineState {
  currentTopic: Topic | null;
  currentStep: number;
  /** by topic id */
  progress: Record<string, StepProgress>;
  /** the ticks of a teacher's preview on a device that holds a student's admission; never stored */
  previewProgress: Record<string, StepProgress>;
  labAccess: LabAccess | null;
  rootId: string;
  /** whether a teacher is previewing a topic */
  teacherMode: boolean;
  /** the lab code whose assessment the preview edits */
  exploreLabCodeId: Id | null;
  currentLabAssessment: LabAssessment | null;
}

/** The step that this tab was last on, and whose it was: "3 990001200001". */
const stepOfTab = () => readKey('sessionStorage', KEYS.labStep) ?? '';

/** While a student tries a step in another app, the phone may drop the page, and loads it anew when she is back. */
export const rememberedStep = (): number => Number(/^[0-8](?= )/.exec(stepOfTab()));

/** Whether it is this student who was in the laboratory in this tab: on a shared phone each child leaves tabs behind. */
export const isTabOf = ({ student_lrn }: LabAccess): boolean => stepOfTab().slice(2) === student_lrn;

export const state: LabEngineState = {
  currentTopic: null,
  currentStep: rememberedStep(),
  progress: {},
  previewProgress: {},
  labAccess: null,
  rootId: DEFAULT_ROOT,
  teacherMode: false,
  exploreLabCodeId: null,
  currentLabAssessment: null,
};

/** Tells teachers apart; null when none is signed in. The id alone would not: a made-up one is replaced later. */
export function signedInTeacher(): string | null {
  const teacher = storage.currentTeacher;
  return teacher?.id ? teacher.email || String(teacher.id) : null;
}

const pupil = () => state.labAccess?.student_lrn;

/** Whose work the studios hold. */
export const studioOwner = (): string => (signedInTeacher() ?? pupil() ?? '').trim().toLowerCase();
nameStudioOwner(studioOwner, () => pupil() ?? studioOwner());

/** The admission that counts: none while a teacher is signed in, so that a preview never acts for a student. */
export const studentAccess = (): LabAccess | null => (signedInTeacher() ? null : state.labAccess);

/** The device's ticks and links are then a student's, and the preview must leave them alone. */
export const isPreviewOnStudentDevice = (): boolean => Boolean(signedInTeacher() && state.labAccess);

const isStored = (key: string) => readKey('localStorage', key) !== null;

function loadProgress(): void {
  if (isStored(KEYS.labProgress)) {
    state.progress = readProgressStore(readJson('localStorage', KEYS.labProgress));
  }
}

function loadLabAccess(): void {
  if (isStored(KEYS.labAccess)) state.labAccess = readAccess(readJson('localStorage', KEYS.labAccess));
  // The admission's copy dates from the entry; the progress store has every change since.
  if (state.labAccess) state.progress[state.labAccess.topic_id] ??= { ...state.labAccess.step_progress };
}

/** Replaces memory by what the device has stored. Where it has nothing, memory stands. */
export function loadStores(): void {
  loadProgress();
  loadLabAccess();
}

/** After a refused write the older value goes: it may be another student's, and would be read over memory. */
function store(key: string, value: object): void {
  if (!writeKey('localStorage', key, JSON.stringify(value))) removeKey('localStorage', key);
}

export const saveProgress = (): void => store(KEYS.labProgress, state.progress);

export function saveLabAccess(access: LabAccess): void {
  state.labAccess = access;
  store(KEYS.labAccess, access);
}

export function clearLabAccess(): void {
  state.labAccess = null;
  removeKey('localStorage', KEYS.labAccess);
}

export function setCurrentStep(index: number): void {
  state.currentStep = index;
  const access = studentAccess();
  if (access) writeKey('sessionStorage', KEYS.labStep, `${index} ${access.student_lrn}`);
}
