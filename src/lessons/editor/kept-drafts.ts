import { keysOf, readJson, removeKey, writeKeyMakingRoom } from '../../core/device/browser-storage';
import { backUpKey, removeBackedUpKey } from '../../core/device/indexed-backup';
import { nextSaveTime } from '../../core/device/save-time';
import { KEYS, lessonDraftKey } from '../../core/device/storage-keys';
import { confirmedTime, serverNow } from '../../core/platform-time';
import { storage } from '../../core/store';
import { DAY_MS } from '../../domain/basics/dates';
import type { Lesson } from '../../domain/lessons/lesson';
import { type LessonFields, readFields } from '../../domain/lessons/lesson-fields';
import type { QuestionPage } from '../../domain/question-format/question';

/** Numbers can stand there as they were typed. */
type TypedFields = { [Name in keyof LessonFields]: LessonFields[Name] | string };

/** A lesson as it stands in the dialog, half-filled parts included. */
export interface LessonDraft
  extends TypedFields,
    Pick<Lesson, 'startDate' | 'endDate' | 'videos' | 'documents'> {
  /** it came from a file without a time limit, and may stay so */
  allowsNoLimit?: boolean;
  questionPages: QuestionPage[];
  /** the stored lesson that these are changes to, as it was loaded */
  edited?: Lesson;
  timestamp?: string;
  /** the e-mail of the teacher who wrote it */
  teacher?: string;
}

export interface KeptDraft extends LessonDraft {
  id: string;
}

/** Drafts outlast the long holidays. */
const KEPT_MS = 100 * DAY_MS;

export const newDraftId = (): string => `${Date.now()}${Math.random().toString(36).slice(2, 8)}`;

/** Answers whether the device had room. */
export function keepDraft(id: string, draft: LessonDraft): boolean {
  const text = JSON.stringify({ ...draft, keptAt: nextSaveTime() });
  backUpKey(lessonDraftKey(id), text, { atOnce: true });
  return writeKeyMakingRoom(lessonDraftKey(id), text);
}

export function dropDraft(id: string): void {
  removeKey('localStorage', lessonDraftKey(id));
  removeBackedUpKey(lessonDraftKey(id));
}

/** Earlier releases kept a single draft, under the key without an id. */
function takeOverCurrentDraft(): void {
  const draft = readJson<LessonDraft>('localStorage', KEYS.lessonDraft);
  if (draft && keepDraft(newDraftId(), draft)) removeKey('localStorage', KEYS.lessonDraft);
}

/** While the platform's time isn't known, nothing is too old. */
const isOutdated = ({ timestamp = '' }: LessonDraft) => confirmedTime() - Date.parse(timestamp) >= KEPT_MS;

/** The signed-in teacher's drafts, the newest first. */
export function keptDrafts(): KeptDraft[] {
  takeOverCurrentDraft();
  const prefix = lessonDraftKey();
  const drafts = keysOf('localStorage')
    .filter(key => key.startsWith(prefix))
    .flatMap(key => {
      const draft = readJson<LessonDraft>('localStorage', key);
      return draft ? [{ ...draft, id: key.slice(prefix.length) }] : [];
    });
  for (const { id } of drafts.filter(isOutdated)) dropDraft(id);
  return drafts
    .filter(draft => draft.teacher === storage.currentTeacher?.email && !isOutdated(draft))
    .sort((a, b) => String(b.timestamp).localeCompare(String(a.timestamp)));
}

/**
 * A version of a lesson that gave way to another one, as a change to that, or a lesson that is about to go. Answers
 * whether there was room.
 */
export function keepVersion(version: Lesson, edited?: Lesson, id = newDraftId()): boolean {
  const { startDate, endDate, videos, documents, questionPages } = version;
  return keepDraft(id, {
    ...readFields(version),
    startDate,
    endDate,
    videos,
    documents,
    questionPages: questionPages ?? [],
    allowsNoLimit: version.quizTimer === 0,
    edited,
    timestamp: new Date(serverNow()).toISOString(),
    teacher: storage.currentTeacher?.email,
  });
}
