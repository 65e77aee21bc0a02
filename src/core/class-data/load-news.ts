import { DAY_MS, isLessonExpired } from '../../domain/basics/dates';
import type { Lesson } from '../../domain/lessons/lesson';
import { lessonIdOf } from '../../domain/results/result-row';
import { apiClient, type Reply, type RestError } from '../api/client';
import { isListToCome } from '../api/polled-lists';
import { confirmedTime } from '../platform-time';
import { changeCount, storage } from '../store';
import { listsReadAt, loadAllData, noteContact, takeSent } from './load-data';
import {
  areResultsDue,
  forgetLook,
  isDue,
  isListDue,
  isWatchable,
  lookedAt,
  mayCompareLength,
  mayLookAt,
  noteActivity,
  noteLook,
  quietFor,
} from './looks';
import { lessonsToRegrade, storeLessons, storeResultsOfLesson, storeStudents } from './store-lists';

/** Each somewhat below a multiple of the poll's 3 s, so that no poll is missed by a few milliseconds. */
const LIVE_MS = 2000;
const WATCH_MS = 5000;
const OPEN_MS = 11_000;
const WHOLE_MS = 59_000;

/** Lessons that take more than this are read less often. */
const LIVE_BYTES_PER_SECOND = 10_000;

/** While students answer, all results of many years would hold up what they do. */
const LIVE_MOST_BYTES = 500_000;

/** A student's page writes every 5 s. An attempt that has been silent for so long was left. */
const LEFT_MS = 120_000;

/** A phone that was offline may hand in a day after the end, and an end can be put off on another device. */
const isInUse = (lesson: Lesson) =>
  lesson.status !== 'draft' && !isLessonExpired(lesson, confirmedTime() - DAY_MS);

interface Activity {
  /** how many of all results are this lesson's */
  results: number;
  isRunning: boolean;
  /** its greatest id tells which lesson was used last */
  newest: number;
}

/** Lessons in which students are answering, or something else can happen. */
function activeLessons(): Map<string, Activity> {
  const ids = [
    ...storage.lessons.filter(isInUse).map(({ id }) => String(id)),
    ...storage.results.filter(({ status }) => status === 'in_progress').map(lessonIdOf),
  ];
  const lessons = new Map(ids.filter(Boolean).map(id => [id, { results: 0, isRunning: false, newest: 0 }]));
  for (const result of storage.results) {
    const lesson = lessons.get(lessonIdOf(result));
    if (!lesson) continue;
    lesson.results += 1;
    lesson.isRunning ||= result.status === 'in_progress';
    lesson.newest = Math.max(lesson.newest, Number(result.id) || 0);
  }
  return lessons;
}

/** Something has happened, and it isn't known yet in which lesson. */
let isAlarmed = false;
/** A teacher waits for the news. */
let isAsked = false;

/** Lessons in which nobody is answering, the longest not looked at first and of these the one used last. */
function othersToLookAt(lessons: Map<string, Activity>, live: string[]): string[] {
  const due = [...lessons]
    .filter(
      ([id]) => !live.includes(id) && isDue(id, isAlarmed ? LIVE_MS : OPEN_MS, Number.POSITIVE_INFINITY),
    )
    .sort(([a, one], [b, other]) => lookedAt(a) - lookedAt(b) || other.newest - one.newest);
  // A few with each poll, so that the live lessons needn't wait for dozens of others.
  const most = isAlarmed ? due.length : Math.ceil(lessons.size / 3);
  const chosen: string[] = [];
  for (const [id, { results }] of due) {
    if (chosen.length === most) break;
    if (mayLookAt(id, results && results / storage.results.length, isAsked)) chosen.push(id);
  }
  // Short answers first: on a weak line, one with hundreds of results would hold them up for seconds.
  return chosen.sort((a, b) => lessons.get(a)!.results - lessons.get(b)!.results);
}

interface Question {
  name: string;
  ask(): Promise<Reply>;
  take(reply: Reply): void;
}

/** In a lesson where students are answering, each page turned counts, and leaves the list as long as it was. */
const ofLesson = (id: string, isLengthOnly = false): Question => ({
  name: id,
  ask: () => apiClient.getResults(undefined, id, isLengthOnly),
  take: reply => storeResultsOfLesson(id, reply),
});

const LISTS: Question[] = [
  { name: 'students', ask: () => apiClient.getStudents(mayCompareLength('students')), take: storeStudents },
  { name: 'lessons', ask: () => apiClient.getLessons(mayCompareLength('lessons')), take: storeLessons },
];

/** Answers whether the platform could be asked. What comes too late, for another teacher, is dropped. */
async function putQuestion({ name, ask, take }: Question): Promise<boolean> {
  const teacher = storage.currentTeacher?.email;
  const changes = changeCount();
  const reply = await ask().catch((error: RestError) => error);
  // A lesson may have been deleted on another device; the next reading of the lessons tells.
  if (reply instanceof Error) return (reply as RestError).status === 404;
  // What was deleted on this page meanwhile would come back until the next reading.
  if (storage.currentTeacher?.email === teacher && changeCount() === changes) {
    noteLook(name, reply);
    takeSent(reply, take);
  }
  return true;
}

let isLooking = false;

async function look(questions: Question[]): Promise<void> {
  if (!questions.length) return;
  isLooking = true;
  try {
    const answers = await Promise.all(questions.map(putQuestion));
    noteContact(answers.every(Boolean));
  } finally {
    isLooking = false;
  }
}

/**
 * Brings the store up to date for a fraction of what `loadAllData` reads: lessons in which students are answering
 * at each call, the others in which somebody could begin every 12 s, and all results once in a while. While nobody
 * answers, it is enough to ask whether the whole list has changed. For a teacher who has `asked` nothing waits for
 * its turn; in a page that nobody sees, what costs much waits until somebody does.
 */
export async function loadNews(asked = false): Promise<void> {
  if (!storage.currentTeacher) return;
  if (asked) noteActivity();
  const lessons = activeLessons();
  const running = [...lessons.keys()].filter(id => lessons.get(id)!.isRunning);
  const live = running.filter(id => quietFor(id) < LEFT_MS);
  const isWatching = !live.length && isWatchable();
  const isWholeDue = isWatching
    ? isDue('results', asked ? 0 : WATCH_MS, Number.POSITIVE_INFINITY)
    : (isListDue('results', WHOLE_MS) || (asked && areResultsDue(LIVE_MOST_BYTES))) && !document.hidden;
  if (!listsReadAt || (isWholeDue && !storage.isLoading)) {
    const before = storage.results;
    await loadAllData(true, 0, isWatching && !(asked && areResultsDue()));
    // One of the attempts that had been left may go on.
    if (isWatching && storage.results !== before) running.forEach(forgetLook);
    return;
  }
  // A list that has been on its way since the last poll has changed.
  isAlarmed ||= isWatching ? isListToCome('results') : asked;
  isAsked ||= asked;
  if (isLooking) return;
  const due = live.filter(id => isDue(id, LIVE_MS, LIVE_BYTES_PER_SECOND / live.length));
  const others = isWatching && !isAlarmed ? [] : othersToLookAt(lessons, live);
  const lists =
    isWatching || document.hidden ? [] : LISTS.filter(({ name }) => isAlarmed || isListDue(name, OPEN_MS));
  isAlarmed = false;
  isAsked = false;
  const exact = new Set([...due, ...lessonsToRegrade]);
  const byLength = others.filter(id => !exact.has(id)).map(id => ofLesson(id, true));
  await look([...[...exact].map(id => ofLesson(id)), ...byLength, ...lists]);
}
