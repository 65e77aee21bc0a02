/*
 * Checks how a device's copy of an attempt is weighed against the platform's rows: first the
 * verdict, then which answers, locks and set survive the merge. Raw rows go through readResult
 * before they reach reconcileAttempt, and the cases overlay the shared phone state with what
 * differs. The row fixtures build on one another by spreading. Their device names, times and
 * switch counts are measured against the phone, its start at 05:00 and its count of 0, so changing
 * a base value shifts many cases at once.
 */
import { describe, expect, test } from 'vitest';
import type { Row } from '../basics/wire';
import { readResult } from '../results/result';
import { type AttemptOnDevice, type Progress, reconcileAttempt, type Verdict } from './reconcile';

const readRows = (rows: Row[]) => rows.map(row => readResult(row));

/**
 * No rowId is set, so a row's id plays no part in the comparison until a case supplies one.
 */
const here: AttemptOnDevice = {
  deviceId: 'phone',
  progress: { answers: {}, locks: {}, set: 'SET 7' },
  startedAt: Date.UTC(2025, 2, 4, 5, 0, 0),
  switchCount: 0,
};
/**
 * The fresh claim has no effect while the rows are read for the first time; it only shields this
 * device on later readings.
 */
const first = { isFirstReading: true, isFreshClaim: true };
const notStarted = { startedAt: null };
const handedIn = { handedInAt: Date.UTC(2025, 2, 4, 5, 30, 0) };
/**
 * Starts three seconds after the phone did, well within SAME_START_MS, so it counts as the same
 * start.
 */
const running = { status: 'in_progress', active_device_id: 'phone', start_time: '2025-03-04 05:00:03' };
const laptop = { ...running, active_device_id: 'laptop' };
/**
 * The phone holds this row at count 2 while its copy says 0, which marks the copy as older than
 * its own takeover.
 */
const takenBack = { ...running, device_switch_count: 2 };
/**
 * 66 seconds after the phone's start, just past the 60 seconds within which two starts count as
 * one.
 */
const otherStart = { ...running, start_time: '2025-03-04 05:01:06' };
const done = { status: 'completed', active_device_id: 'laptop', submitted_at: '2025-03-04T05:20:00.000Z' };
/**
 * The "timer" mode makes a completed row provisional: the student's own submission may still
 * replace it.
 */
const byDashboard = { ...done, active_device_id: 'phone', submission_mode: 'timer' };
/**
 * A clock one hour behind puts even the hand-in before the row's start. Judged by time alone, the
 * row would look like a later attempt, but for the device name or the known row id.
 */
const slowClock = { startedAt: Date.UTC(2025, 2, 4, 4, 0, 0), handedInAt: Date.UTC(2025, 2, 4, 4, 30, 0) };
/**
 * Another id than row 7 and a start ten minutes later: both together mean that the attempt was
 * begun anew.
 */
const retaken = { ...laptop, id: 8, start_time: '2025-03-04 05:10:00' };
/**
 * With a clock one day ahead, a result handed in during this attempt seems older than its start.
 * It still counts, because its row names a device.
 */
const ahead = { ...first, rowId: 7, startedAt: Date.UTC(2025, 2, 5, 5, 0, 0) };
/**
 * Names no device and was submitted a day before the start, so it is outdated once this device
 * knows a row of its own.
 */
const imported = { id: 9, status: 'completed', submitted_at: '2025-03-03T05:00:00.000Z' };
const beside = (row: Row) => [imported, { ...row, id: 7 }];

// The third column is laid over `here`. A laptop row at count 0 is level with the phone and counts
// as later, unless the phone has just claimed the attempt. At count 1 it wins even then, and when
// the phone itself stands at 1, the laptop's row is a late write. On a first reading a later
// running row gives "takeOver" instead of "elsewhere", except on an idle device.
test.each<[string, Row[] | null, Partial<AttemptOnDevice>, Verdict]>([
  ['no reading', null, {}, 'unread'],
  ['no row', [], {}, 'missing'],
  ['our own row', [running], {}, 'here'],
  ['our own row after a reload', [running], first, 'here'],
  ['our own row before Start', [running], notStarted, 'takeOver'],
  ['a row without device or start', [{ status: 'in_progress' }], first, 'here'],
  ['another device, after a reload', [laptop], first, 'takeOver'],
  ['another device, while nobody is at this one', [laptop], { ...first, isIdle: true }, 'elsewhere'],
  ['our own row, while nobody is here', [running], { ...first, isIdle: true }, 'here'],
  ['another start, after a reload', [otherStart], first, 'takeOver'],
  ['another start, later on', [otherStart], {}, 'here'],
  ['another device', [laptop], {}, 'elsewhere'],
  ['another device, just taken over from', [laptop], { isFreshClaim: true }, 'here'],
  ['a late write of the device that had it before', [laptop], { switchCount: 1 }, 'here'],
  ['taken over again at once', [{ ...laptop, device_switch_count: 1 }], { isFreshClaim: true }, 'elsewhere'],
  ['handed in elsewhere', [done], {}, 'completed'],
  ['handed in elsewhere, beside an older row', [running, done], {}, 'completed'],
  ['handed in before this attempt', [{ ...done, submitted_at: '2025-03-04T05:00:05Z' }], {}, 'overruled'],
  ['handed in by nobody known', [{ ...done, active_device_id: null }], {}, 'overruled'],
  ['handed in here, after a reload', [{ ...done, active_device_id: 'phone' }], first, 'completed'],
  ['ended by the dashboard, after a reload', [byDashboard], first, 'overruled'],
  ['ended by the dashboard', [byDashboard], {}, 'overruled'],
  ['ended by the dashboard, before Start', [byDashboard], notStarted, 'completed'],
  ['ended by the dashboard elsewhere', [{ ...done, submission_mode: 'timer' }], first, 'completed'],
  ['handing in over a running row', [laptop], handedIn, 'here'],
  ['handing in over the dashboard', [byDashboard], handedIn, 'here'],
  ['handing in over a result', [byDashboard, done], handedIn, 'completed'],
  ['handing in after a reset', [{ ...laptop, start_time: '2025-03-04 05:40:00' }], handedIn, 'laterAttempt'],
  ['handing in while it is taken anew', [retaken], { ...handedIn, rowId: 7 }, 'laterAttempt'],
  ['handing in by a clock that is behind', [running], slowClock, 'here'],
  ['the same over another device', [{ ...laptop, id: 7 }], { ...slowClock, rowId: 7 }, 'here'],
  ['taken anew on another device', [retaken], { rowId: 7, switchCount: 1 }, 'elsewhere'],
  ['an old result that was imported', beside(running), { rowId: 7 }, 'here'],
  ['the same after a reload', beside(running), { ...first, rowId: 7 }, 'here'],
  ['the same on another device', beside(running), { ...notStarted, deviceId: 'tablet' }, 'takeOver'],
  ['the same when handing in', beside(running), { ...handedIn, rowId: 7 }, 'here'],
  ['handed in beside it', beside(done), { ...handedIn, rowId: 7 }, 'completed'],
  ['handed in anew elsewhere, by a clock that was ahead', [{ ...done, id: 8 }], ahead, 'completed'],
  ['an old result alone, before Start', [imported], notStarted, 'completed'],
  ['an old result that Start had not heard of', [imported], handedIn, 'completed'],
])('%s', (_, rows, known, verdict) => {
  // A null must reach reconcileAttempt as it is, since it means "could not be read", while an
  // empty list means "no row".
  expect(reconcileAttempt(rows && readRows(rows), { ...here, ...known }).verdict).toBe(verdict);
});

test('an attempt whose row is gone takes the row of the old result, and nothing else of it', () => {
  const old = { ...imported, answers: '[{"selected":"old"}]', violation_report: '{"totalViolations":4}' };
  const { progress } = here;
  // Row 7 is unknown to the platform and only the imported result is left, so its id is reused in
  // a fresh running row without its answers or violations.
  const { row, ...others } = reconcileAttempt(readRows([old]), { ...here, rowId: 7 });
  expect(others).toEqual({ verdict: 'here', progress, outdated: [] });
  expect(row).toMatchObject({ id: 9, answers: [], violationReport: null });
  const { outdated } = reconcileAttempt(readRows(beside(running)), { ...here, rowId: 7 });
  expect(outdated).toMatchObject([{ id: imported.id }]);
});

test('an attempt was begun anew if it has another row, and not if only the clock was set', () => {
  const isAnew = (row: Row) => reconcileAttempt(readRows([row]), { ...here, ...first, rowId: 7 }).isAnew;
  // The second row has a different start but the known id 7, so only the clock can have moved and
  // the device's answers stay valid.
  expect([retaken, { ...otherStart, id: 7 }].map(isAnew)).toEqual([true, false]);
});

describe('merged answers', () => {
  /** "a" stands for an answer, " " for an erased one and "." for a question not reached. */
  const answersOf = (text: string) =>
    Object.fromEntries([...text].flatMap((sign, n) => (sign === '.' ? [] : [[`question-${n}`, sign]])));
  // The set comes before the spread so that a row can name another one, while the answers come
  // last and replace those of the row.
  const withAnswers = (row: Row, text: string) => ({
    assigned_set: 'SET 7',
    ...row,
    answers: answersOf(text),
  });
  const merge = (row: Row, own: Partial<Progress>, known: Partial<AttemptOnDevice> = {}) =>
    reconcileAttempt([readResult(row)], { ...here, progress: { ...here.progress, ...own }, ...known })
      .progress;

  // The strings are the row's answers, the device's and the merged ones. With "rr .r" against
  // "dddd" the laptop's row leads: its erased position 2 and unreached position 3 are filled from
  // the phone, which gives "rrddr". When the phone leads on its own row, only unreached positions
  // are filled, so an erased answer stays erased.
  test.each<[string, Row, string, string, Partial<AttemptOnDevice>, string]>([
    ['the device is ahead of its own row', running, 'r', 'dd', {}, 'dd'],
    ['its own row fills what it has forgotten', running, 'rrr', 'd', {}, 'drr'],
    ['what the student erased stays erased', running, 'rr', 'd ', {}, 'd '],
    ['but not in an attempt begun by mistake', otherStart, 'rr', 'd ', first, 'dr'],
    ['a copy from before its own takeover is behind', takenBack, 'rr', 'ddd', first, 'rrd'],
    ['one from after it is not', takenBack, 'rr', 'ddd', { ...first, switchCount: 2 }, 'ddd'],
    ['another device is ahead', laptop, 'rr .r', 'dddd', first, 'rrddr'],
    ['also of a device that hands in', laptop, 'rrrr', 'dd', handedIn, 'rrrr'],
    ['unless that one took over from it', laptop, 'rrr', 'd ', { ...handedIn, switchCount: 1 }, 'drr'],
    ['an attempt taken anew has its own', retaken, 'rr', 'ddd', { ...first, rowId: 7, switchCount: 1 }, 'rr'],
    ['answers of another set do not mix', { ...laptop, assigned_set: 'SET 2' }, 'r', 'dd', first, 'r'],
    ['an empty row of another set', { ...laptop, assigned_set: 'SET 1' }, '', 'dd', first, 'dd'],
  ])('%s', (_, row, inRow, onDevice, known, expected) => {
    const { answers } = merge(withAnswers(row, inRow), { answers: answersOf(onDevice) }, known);
    expect(answers).toEqual(answersOf(expected));
  });

  /** What the phone last wrote to its row, as `answersOf` reads it. */
  const wrote = (text: string) => ({ ...first, rowId: 7, rowAnswers: answersOf(text) });
  // The id has to match the rowId of `wrote`; otherwise the last seen answers are ignored and the
  // row is merged without them.
  const onLaptop = { ...laptop, id: 7 };
  const setThere = { ...onLaptop, locked_answers: '{"0":true}' };
  // Three texts meet here: the row, the device and what the device last saw in the row. For "oor",
  // "dod" and last seen "ooo", position 0 was changed only here and gives "d", position 1 was
  // changed nowhere and stays "o", and position 2 was changed on both sides, where the laptop's
  // "r" stands.
  test.each<[string, Row, string, string, Partial<AttemptOnDevice>, string]>([
    ['stays where the other device left the old one', onLaptop, 'oor', 'dod', wrote('ooo'), 'dor'],
    ['also when this one hands in', onLaptop, 'oo', 'do', { ...wrote('oo'), ...handedIn }, 'do'],
    ['and when it has taken the attempt back since', { ...takenBack, id: 7 }, 'or', 'dd', wrote('oo'), 'dr'],
    ['unless the old one was set there', setThere, 'oo', 'dd', wrote('oo'), 'od'],
    ['or the attempt was begun anew', { ...onLaptop, id: 8 }, 'o', 'd', wrote('o'), 'o'],
    ['and an erased one comes back', onLaptop, 'o', ' ', wrote('o'), 'o'],
  ])('an answer changed here %s', (_, row, inRow, onDevice, known, expected) => {
    const { answers } = merge(withAnswers(row, inRow), { answers: answersOf(onDevice) }, known);
    expect(answers).toEqual(answersOf(expected));
  });

  const essay = 'Water rises from the sea when the sun warms it, and falls again as rain.';
  // These 60 characters exceed the 40 by which a text must be longer before it can pass as the
  // continuation of another.
  const more = ' Rivers carry it back to the sea, where it all begins again.';
  const whole = essay + more;
  // The typo case passes because one changed word among 15 is within one in ten. "Water sinks" has
  // one changed word of two, so it counts as a different answer and replaces the essay. "Manila
  // Bay" is only four characters longer than "Manila", too few to be a continuation.
  test.each<[string, Row, string, string, string]>([
    ['the beginning of an essay does not replace the whole', laptop, 'Water rises', essay, essay],
    [
      'nor does one with a typo that was put right here',
      laptop,
      essay.replace('warms', 'warsm'),
      whole,
      whole,
    ],
    ['an essay written anew does', laptop, 'Clouds', essay, 'Clouds'],
    ['and one with its beginning cut out', laptop, more.trim(), whole, more.trim()],
    ['and a short one with another word', laptop, 'Water sinks', essay, 'Water sinks'],
    ['and so does a shortened answer', laptop, 'Manila', 'Manila Bay', 'Manila'],
    ['an essay shortened here stays so', running, essay, 'Water rises', 'Water rises'],
  ])('%s', (_, row, inRow, onDevice, expected) => {
    const stored = { ...row, assigned_set: 'SET 7', answers: { 'question-0': inRow } };
    const { answers } = merge(stored, { answers: { 'question-0': onDevice } }, handedIn);
    expect(answers).toEqual({ 'question-0': expected });
  });

  test('an essay that was shortened on another device stays so, unless it was written on here', () => {
    const shortened = { ...onLaptop, assigned_set: 'SET 7', answers: { 'question-0': essay } };
    const returning = (text: string) =>
      merge(
        shortened,
        { answers: { 'question-0': text } },
        { ...first, rowId: 7, rowAnswers: { 'question-0': whole } },
      );
    // The text here equals what was last seen in the row, so the shorter one in the row is the
    // newer edit.
    expect(returning(whole).answers).toEqual({ 'question-0': essay });
    // This text was changed here and still begins with the shortened essay, so it counts as its
    // continuation.
    expect(returning(whole + more).answers).toEqual({ 'question-0': whole + more });
  });

  test('bring their locks along', () => {
    const row = { ...withAnswers(laptop, 'rr'), locked_answers: '{"0":true}' };
    const { locks } = merge(row, { answers: answersOf('dddd'), locks: { 0: true, 1: true, 2: true } });
    // Position 1 keeps the row's answer and so loses the phone's lock. Position 2 is filled from
    // the phone and brings its lock, noted under both keys, while position 3 is filled without one
    // because it was not locked there.
    expect(locks).toEqual({ 0: true, 2: true, 'question-2': true });
  });

  test('keep the student’s set while the row names none', () => {
    expect(merge({ ...laptop, answers: '{}' }, {}, notStarted).set).toBe('SET 7');
  });

  test('are read back from what the dashboard has graded', () => {
    // A letter turns back into a position, so "C" becomes "2". The "-" is no letter, which leaves
    // that question to the phone's "0". Only the matching answer has its commas turned into "|";
    // the comma in the essay is part of the text.
    const answers = [
      { type: 'multiple-choice', selected: 'Mars', selectedLetter: 'C' },
      { type: 'true-false', selected: 'No answer', selectedLetter: '-' },
      { type: 'matching', selected: 'B, , A', selectedLetter: '' },
      { type: 'essay', selected: 'Rain, then sun', selectedLetter: '' },
    ];
    // As a completed row in "timer" mode it is provisional, so its answers are merged with those
    // of the device that hands in.
    const row = {
      ...done,
      submission_mode: 'timer',
      assigned_set: 'SET 7',
      answers: JSON.stringify(answers),
    };
    const merged = merge(row, { answers: answersOf('00') }, handedIn);
    // Sorting the entries by key puts the answers in question order, whichever side they were
    // merged from.
    expect(
      Object.entries(merged.answers)
        .sort()
        .map(([, answer]) => answer),
    ).toEqual(['2', '0', 'B||A', 'Rain, then sun']);
  });
});
