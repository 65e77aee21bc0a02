/*
 * Checks which copies of a session each kind of save leaves in the two browser storages, and what
 * reading a backup finds there. A test puts a fresh session in place, saves, and compares the
 * stored keys or texts; some then edit the storage by hand to play another tab, a broken copy or a
 * full device. The saving module remembers its last text and progress from test to test, so new
 * session objects and emptied storages keep the tests apart.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { Question } from '../../domain/question-format/question';
import { aLesson } from '../../testing/records';
import { storage } from '../store';
import { getLocalAssessmentBackup, isDeviceFull, saveSession, saveSessionIfChanged } from './save-session';
import { currentSession, emptySession, replaceSession } from './session';

const questions: Question[] = [{ type: 'identification', question: 'Alin?' }];
const lesson = aLesson({ id: 4, code: 'SCI10', title: 'Mga Planeta', questions });

/**
 * Makes a new object each time: the module compares sessions by identity, so what it remembers of
 * an earlier attempt no longer applies.
 */
function begin(changes: Partial<typeof currentSession> = {}): void {
  const student = { lrn: '136728140987', name: 'Niño' };
  replaceSession({ ...emptySession(), student, lesson, ...changes });
}

const keys = () => Object.keys(localStorage).sort();

beforeEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
  sessionStorage.clear();
  // One test signs a teacher in, whose key would otherwise turn up in later saves.
  storage.currentTeacher = null;
});

describe('a save keeps', () => {
  it('a running attempt three times on the device, and takes the mark of a logout away', () => {
    // The quote in the answer must survive, as the snapshot is joined from pieces of JSON text.
    begin({ assessmentStarted: true, currentAnswers: { 'question-0': 'Ma"rs' } });
    localStorage.setItem('ovrana_logged_out', 'true');
    saveSession();
    expect(keys()).toEqual([
      'ovrana_assessment_backup',
      'ovrana_assessment_progress_136728140987_SCI10',
      'ovrana_session',
    ]);
    const { currentSession: kept, timestamp } = JSON.parse(sessionStorage.ovrana_session);
    expect(kept).toMatchObject({ currentAnswers: { 'question-0': 'Ma"rs' }, assignedSet: 'SET 1' });
    expect(kept.lesson).toEqual(lesson);
    expect(timestamp).toBeGreaterThan(0);
    expect(sessionStorage.ovrana_session).toBe(localStorage.ovrana_session);
  });

  it('a demo in its tab only', () => {
    begin({ assessmentStarted: true, lesson: { ...lesson, isDemo: true } });
    saveSession();
    // A demo's save stops after the tab's own copy, before anything reaches `localStorage`.
    expect([keys(), Object.keys(sessionStorage)]).toEqual([[], ['ovrana_session']]);
  });

  it('no backup once the attempt is over', () => {
    begin({ assessmentStarted: true });
    saveSession();
    // From here a save removes the backup, while the progress copy of the first save stays.
    currentSession.showingResults = true;
    saveSession();
    expect(keys()).toEqual(['ovrana_assessment_progress_136728140987_SCI10', 'ovrana_session']);
  });

  it('away from what another tab has answered since, until it has an answer of its own', () => {
    begin({ assessmentStarted: true, currentAnswers: { 'question-0': 'A' } });
    saveSession();
    const key = 'ovrana_assessment_progress_136728140987_SCI10';
    // Plays the other tab: the stored text now differs from what this tab wrote last, while its
    // own answer is still A. The next save therefore backs off, until C makes the answers differ
    // too.
    localStorage[key] = localStorage[key].replace('"question-0":"A"', '"question-0":"B"');
    const kept = () => getLocalAssessmentBackup('136728140987', 'SCI10')?.currentAnswers;
    saveSession();
    expect(kept()).toEqual({ 'question-0': 'B' });
    currentSession.currentAnswers['question-0'] = 'C';
    saveSession();
    expect(kept()).toEqual({ 'question-0': 'C' });
  });

  it('a teacher beside the session', () => {
    replaceSession(emptySession());
    storage.currentTeacher = { id: 7, email: 'ana@school.ph', name: 'Ana' };
    saveSession();
    expect(keys()).toEqual(['ovrana_session', 'ovrana_teacher_session']);
  });

  it('each change of the lesson', () => {
    begin();
    saveSession();
    // Changed in place, so the same lesson object must not be taken as a sign of the same text.
    currentSession.lesson!.title = 'Mga Bituin';
    currentSession.lesson!.questions = [];
    saveSession();
    const { title, questions } = JSON.parse(localStorage.ovrana_session).currentSession.lesson;
    expect([title, questions]).toEqual(['Mga Bituin', []]);
  });
});

it('a timer’s save writes only what is new, unless another tab has written', () => {
  begin({ assessmentStarted: true });
  saveSession();
  const write = vi.spyOn(Storage.prototype, 'setItem');
  saveSessionIfChanged();
  expect(write).not.toHaveBeenCalled();
  currentSession.currentAnswers['question-0'] = 'B';
  saveSessionIfChanged();
  // One save makes four writes: the tab's copy, then the progress, the backup and the session on
  // the device.
  expect(write).toHaveBeenCalledTimes(4);
  // Makes the module forget its last text, so the unchanged B is written again: 4 + 4 = 8.
  dispatchEvent(new StorageEvent('storage'));
  saveSessionIfChanged();
  expect(write).toHaveBeenCalledTimes(8);
});

it('a full device gives up copies for a phone, lesson drafts and then the oldest attempts, never what waits to be sent, and says when nothing helps', () => {
  const full = vi.fn();
  document.addEventListener('device-full', full);
  localStorage.setItem('ovrana_unsent_result_1', 'x'.repeat(1000));
  localStorage.setItem('ovrana_lesson_draft_autosave_1', '{}');
  localStorage.setItem('unsaved_certificates@ana@school.ph', '[]');
  begin({ assessmentStarted: true, student: { lrn: '9' } });
  saveSession();
  // Timestamp 1 makes this the oldest attempt, older than the one of student 9, which must
  // survive.
  localStorage.setItem('ovrana_assessment_progress_old_A', `{"x":"${'x'.repeat(1000)}","timestamp":1}`);
  const write = Storage.prototype.setItem;
  let room = 1;
  const given: string[] = [];
  const remove = Storage.prototype.removeItem;
  vi.spyOn(Storage.prototype, 'removeItem').mockImplementation(function (this: Storage, key) {
    // A save also removes keys that are not there; only real losses count.
    if (this === localStorage && key in localStorage) given.push(key);
    remove.call(this, key);
  });
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, value) {
    const isThere = localStorage.getItem('ovrana_assessment_progress_old_A');
    // Room appears once the old attempt is gone, unless `room` is 0. Writes to `sessionStorage`
    // pass throughout.
    if (this === localStorage && (isThere || !room)) throw new DOMException('Full', 'QuotaExceededError');
    write.call(this, key, value);
  });

  begin({ assessmentStarted: true });
  saveSession();
  expect(keys()).toContain('ovrana_assessment_progress_136728140987_SCI10');
  expect(keys()).toContain('ovrana_assessment_progress_9_SCI10');
  expect(keys()).toContain('ovrana_unsent_result_1');
  expect(given).toEqual([
    'unsaved_certificates@ana@school.ph',
    'ovrana_lesson_draft_autosave_1',
    'ovrana_assessment_progress_old_A',
  ]);
  expect(isDeviceFull()).toBe(false);

  room = 0;
  saveSession();
  expect(isDeviceFull()).toBe(true);
  // The first save fitted in the end, so only the turn from not full to full sends the event.
  expect(full).toHaveBeenCalledOnce();
  expect(JSON.parse(sessionStorage.ovrana_session).currentSession.lesson.code).toBe('SCI10');
});

it('the backup of an attempt is found for its own student and lesson only', () => {
  begin({ assessmentStarted: true, currentAnswers: { 'question-0': 'C' } });
  saveSession();
  expect(getLocalAssessmentBackup('136728140987', 'SCI10')?.currentAnswers).toEqual({ 'question-0': 'C' });
  // The code is compared exactly, in the general backup too, so other letter case finds nothing.
  expect(getLocalAssessmentBackup('136728140987', 'sci10')).toBeNull();
  expect(getLocalAssessmentBackup('another', 'SCI10')).toBeNull();
  // Cut-off text can't be parsed, so the reading falls back to the general backup, which the same
  // save filled.
  localStorage.setItem('ovrana_assessment_progress_136728140987_SCI10', '{"cur');
  expect(getLocalAssessmentBackup('136728140987', 'SCI10')?.currentAnswers).toEqual({ 'question-0': 'C' });
});
