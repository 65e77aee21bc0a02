/*
 * Runs `loadAllData` and the cleanup of attempts against a test classroom and checks what ends up
 * in `storage` and on the platform. Tests write rows through the classroom, sign its teacher in
 * and then load, since the lists asked for depend on `storage.currentTeacher`. Several compare
 * objects by identity, because unchanged lists and rows must stay the same objects. Others change
 * the teacher, the lists or a reply while a load is under way. The two hooks registered at the top
 * are mocks shared by all tests, so their calls are cleared before each.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import '../../ui';
import { readResult } from '../../domain/results/result';
import { newClassroom } from '../../testing/classroom';
import { planFault } from '../../testing/platform';
import { aLesson } from '../../testing/records';
import { until } from '../../testing/screen';
import { apiClient } from '../api/client';
import { currentSession, emptySession, replaceSession } from '../session/session';
import { noteListChange, storage } from '../store';
import {
  cleanupOrphanedInProgressRecords,
  loadAllData,
  onLessonsAndResultsLoaded,
  onSessionLost,
} from './load-data';

/**
 * Two questions of one point each, which is where the total of 2 expected further down comes from.
 */
const questions = [
  { question: 'Which is a star?', options: ['The sun', 'The moon'], correctAnswer: 0, correctLetter: 'A' },
  { question: 'Which is a moon?', options: ['Luna', 'Mars'], correctAnswer: 0, correctLetter: 'A' },
].map(question => ({ ...question, type: 'multiple-choice' as const, points: 1 }));
const pages = [{ pageNumber: 1, type: 'multiple-choice' as const, questionText: '', questions }];

const showLanding = vi.fn();
const autoDeleteExpiredLessons = vi.fn();
onSessionLost(showLanding);
onLessonsAndResultsLoaded(autoDeleteExpiredLessons);

type Classroom = Awaited<ReturnType<typeof newClassroom>>;

/**
 * Sets the teacher in memory and loads nothing, so a test can also change teachers in the middle
 * of a load.
 */
function signIn({ student }: Classroom): void {
  const id = student.teacherId as number;
  storage.currentTeacher = { id, email: `ana${id}@school.ph`, name: 'Ana' };
}

beforeEach(() => {
  vi.restoreAllMocks();
  vi.clearAllMocks();
  replaceSession(emptySession());
  storage.currentTeacher = null;
});

describe('the teacher’s lists', () => {
  it('stay the very same while nothing is new, and else change only where something has', async () => {
    const room = await newClassroom(pages);
    const first = await room.write({ status: 'completed', score: 1 });
    await room.write({ status: 'completed', score: 2, active_device_id: null });
    signIn(room);
    await loadAllData(true);
    const { lessons, results } = storage;
    expect([storage.students.length, lessons.length, results.length]).toEqual([1, 1, 2]);

    // `toBe` asks for the very same arrays: a copy with equal content would fail here.
    await loadAllData(true);
    expect(storage.lessons).toBe(lessons);
    expect(storage.results).toBe(results);

    // The result written first stands second in the list, so its new score of 0.5 shows at place
    // 1, while the row at place 0 must remain the same object.
    await room.change(first.id, { score: 0.5 });
    await loadAllData(true);
    expect(storage.results[1].score).toBe(0.5);
    expect(storage.results[0]).toBe(results[0]);

    // A change in memory gives way to what the platform says.
    storage.results[0].score = 99;
    // The platform's row still holds 2, the score it was written with. The 99 has to give way
    // although nothing has changed over there.
    noteListChange();
    await loadAllData(true);
    expect(storage.results[0].score).toBe(2);
  });

  it('mean the same when the platform writes lists as text and times without a zone', async () => {
    const room = await newClassroom(pages);
    await room.write({ status: 'completed', answers: JSON.stringify({ 'question-0': '0' }) });
    signIn(room);
    const read = async () => {
      noteListChange();
      await loadAllData(true);
      const [{ questionPages, documents }] = storage.lessons;
      return { questionPages, documents, total: storage.results[0].total };
    };
    const asLists = await read();
    // Bound before the spy takes its place: called through `apiClient` inside the mock, it would
    // call the mock again without end.
    const getLessons = apiClient.getLessons.bind(apiClient);
    vi.spyOn(apiClient, 'getLessons').mockImplementation(async () => {
      const { lessons } = await getLessons();
      return {
        lessons: lessons.map(({ question_pages, materials, ...row }: Record<string, unknown>) => ({
          ...row,
          questionPages: JSON.stringify(question_pages),
          materials: JSON.stringify(materials),
        })),
      };
    });
    expect(await read()).toEqual(asLists);
    // Equal readings alone would also pass if both had come out empty, so the total is checked
    // against a fixed number.
    expect(asLists.total).toBe(2);
  });

  it('stay as they were, and let no lesson be deleted, when a refusal comes with status 200', async () => {
    const room = await newClassroom(pages);
    await room.write({ status: 'completed', score: 1 });
    signIn(room);
    await loadAllData(true);
    const path = `/api/results?teacher_id=${room.student.teacherId}`;
    // With status 200 the request itself succeeds, and only the body tells that it was refused.
    await planFault({ path, status: 200, json: { success: false, error: 'Database is busy' } });
    await loadAllData(true);
    expect(storage.results).toHaveLength(1);
    // The one call belongs to the first load. A second would mean that lessons were judged by
    // results that never came.
    expect(autoDeleteExpiredLessons).toHaveBeenCalledOnce();
  });

  it('never bring back what was deleted while they were on their way', async () => {
    const room = await newClassroom(pages);
    signIn(room);
    await loadAllData(true);
    // Not awaited, so the list is emptied and the change noted before any reply can be handled.
    // The student is gone from memory only, which is why the next load brings her back.
    const load = loadAllData(true);
    storage.students = [];
    noteListChange();
    await load;
    expect(storage.students).toEqual([]);
    await loadAllData(true);
    expect(storage.students).toHaveLength(1);
  });

  it('hold a student who was added while the first results were on their way', async () => {
    signIn(await newClassroom(pages));
    // Taken off the client before it is spied on, and therefore called with `apiClient` as its
    // `this` below.
    const { getResults } = apiClient;
    const students = vi.spyOn(apiClient, 'getStudents');
    vi.spyOn(apiClient, 'getResults').mockImplementationOnce(async () => {
      // Waits for the reply to the first request for students, which can't contain the new one
      // yet. She can appear only if the students are read again after the change. This needs
      // `getStudents` to have been called before `getResults`.
      await students.mock.results[0].value;
      await apiClient.addStudent(`new${Date.now()}`, 'Nena Reyes', '', 'Grade 6', 'Narra');
      noteListChange();
      return getResults.call(apiClient);
    });
    await loadAllData(true);
    expect(storage.students.map(({ name }) => name)).toContain('Nena Reyes');
  });

  it('are never shown to the next teacher', async () => {
    const [mine, hers] = [await newClassroom(pages), await newClassroom([])];
    signIn(mine);
    const load = loadAllData(true);
    // The load began for one teacher and must end with the other's lists: awaiting it is enough to
    // find her lesson.
    signIn(hers);
    await load;
    expect(storage.lessons.map(lesson => lesson.id)).toEqual([hers.lesson.id]);

    signIn(mine);
    // With the lessons failing, the list must be empty and not still show the other teacher's. The
    // hook's single call comes from the load before, so a failed one doesn't reach it.
    vi.spyOn(apiClient, 'getLessons').mockRejectedValue(new Error('Failed to fetch'));
    await loadAllData(true);
    expect(storage.lessons).toEqual([]);
    expect(autoDeleteExpiredLessons).toHaveBeenCalledOnce();
  });
});

describe('an attempt under way', () => {
  it('goes once it has a completed twin, here and on the platform', async () => {
    const room = await newClassroom(pages);
    await room.write({ status: 'in_progress', start_time: '2024-01-01T00:00:00Z' });
    await room.write({ status: 'completed', active_device_id: null });
    signIn(room);
    await loadAllData(true);
    expect(storage.results.map(result => result.status)).toEqual(['completed']);

    // Puts the platform's rows into memory as they are, without the filtering of a load, so that
    // the cleanup is tried by itself.
    storage.results = (await room.rows()).map(row => readResult(row));
    await cleanupOrphanedInProgressRecords();
    expect(storage.results).toHaveLength(1);
    expect((await room.rows()).map(row => row.status)).toEqual(['completed']);
  });

  it('stays beside a result from before it began, which an import has brought back', async () => {
    const room = await newClassroom(pages);
    await room.write({ status: 'in_progress', start_time: '2026-03-02T00:00:00Z' });
    // Handed in on 1 March, a day before the attempt began on 2 March, so it can't be the outcome
    // of that attempt and both rows stay.
    await room.write({ status: 'completed', active_device_id: null, submitted_at: '2026-03-01T00:00:00Z' });
    signIn(room);
    await loadAllData(true);
    expect(storage.results).toHaveLength(2);
    expect(await room.rows()).toHaveLength(2);
  });

  it('gets a start when it has none', async () => {
    const room = await newClassroom(pages, { quizTimer: 45 });
    await room.write({ status: 'in_progress', start_time: null });
    signIn(room);
    await loadAllData(true);
    const { startTime } = storage.results[0];
    expect(Date.now() - Date.parse(String(startTime))).toBeLessThan(5000);
    // The start may reach the platform after the load has settled, so the rows are read until one
    // has it. It must equal the start in memory, and the 45 comes from the lesson's timer.
    const row = await until(async () => (await room.rows()).find(({ start_time }) => start_time));
    expect(row).toMatchObject({ start_time: startTime, quiz_timer: 45 });
  });
});

describe('without a teacher', () => {
  it('the third refused list ends the session, but never during an attempt', async () => {
    const student = { lrn: '1' };
    replaceSession({ ...emptySession(), student, lesson: aLesson({}), assessmentStarted: true });
    await loadAllData(true);
    expect(showLanding).not.toHaveBeenCalled();
    // The test changes nothing but this flag between the two loads; student and lesson stay in the
    // session.
    currentSession.assessmentStarted = false;
    await loadAllData(true);
    expect(showLanding).toHaveBeenCalledOnce();
  });

  it('nothing is asked', async () => {
    const ask = vi.spyOn(apiClient, 'getStudents');
    await loadAllData(true);
    expect(ask).not.toHaveBeenCalled();
  });
});

it('a failure behind the lists is tried twice more when it is the line’s', async () => {
  const room = await newClassroom([]);
  signIn(room);
  const told = vi.spyOn(window, 'alert').mockReturnValue();
  // One call and two more tries make the three expected. The message has to look like a failure of
  // the line, and the teacher gets no alert about it.
  autoDeleteExpiredLessons.mockRejectedValue(new Error('network gone'));
  await loadAllData(true);
  expect(autoDeleteExpiredLessons).toHaveBeenCalledTimes(3);
  expect(told).not.toHaveBeenCalled();
  expect(storage.isLoading).toBe(false);
  // Clearing calls before each test leaves a mock's behaviour in place, so the rejection is taken
  // away here.
  autoDeleteExpiredLessons.mockReset();
});
