export type TimerMode = 'countdown' | 'stopwatch' | 'interval' | 'pomodoro';

/** What an empty or unreadable field counts as. Interval and Pomodoro durations are minutes. */
const FALLBACKS = {
  hours: 0,
  minutes: 0,
  seconds: 0,
  work: 25,
  rest: 5,
  rounds: 4,
  focus: 25,
  break: 5,
  longBreak: 15,
  cycles: 4,
};

type FieldName = keyof typeof FALLBACKS;

/** The text of a settings field, asked for at the moment when it counts. */
export type TimerFields = (name: FieldName) => string;

const readNumber = (fields: TimerFields, name: FieldName) =>
  Number.parseInt(fields(name), 10) || FALLBACKS[name];

export const idleTimer = (mode: TimerMode) => ({
  mode,
  running: false,
  totalSeconds: 0,
  /** seconds left in the phase; in the stopwatch, the seconds counted */
  remaining: 0,
  pomoPhase: 'focus' as 'focus' | 'break' | 'longBreak',
  pomoCycle: 0,
  intPhase: 'work' as 'work' | 'rest',
  intRound: 0,
  intTotalRounds: 0,
  /** the status that a resumed phase shows again */
  phaseStatus: 'Timing...',
  status: mode === 'stopwatch' ? 'Press Start to begin timing' : 'Set time and press Start',
  /** The display and the bar follow ticks only, so they lag behind a phase that has just begun. */
  shownSeconds: 0,
  percentLeft: 100,
  tone: 'normal' as 'normal' | 'warning' | 'danger',
});

export type Timer = ReturnType<typeof idleTimer>;

function beginPhase(timer: Timer, seconds: number, status: string): void {
  timer.totalSeconds = timer.remaining = seconds;
  timer.status = timer.phaseStatus = status;
  timer.tone = 'normal';
}

function finish(timer: Timer, status: string): void {
  timer.running = false;
  timer.status = status;
}

function beginWork(timer: Timer, fields: TimerFields): void {
  timer.intPhase = 'work';
  const status = `⚡ Work round ${timer.intRound + 1} of ${timer.intTotalRounds}`;
  beginPhase(timer, readNumber(fields, 'work') * 60, status);
}

function beginFocus(timer: Timer, fields: TimerFields, round: string): void {
  timer.pomoPhase = 'focus';
  beginPhase(timer, readNumber(fields, 'focus') * 60, `🍅 Focus session — Round ${round}`);
}

/** The settings of the modes that have phases, with their labels. */
const PHASE_SETTINGS: Partial<Record<TimerMode, Partial<Record<FieldName, string>>>> = {
  interval: { work: 'Work', rest: 'Rest', rounds: 'Rounds' },
  pomodoro: { focus: 'Focus', break: 'Break', longBreak: 'Long Break', cycles: 'Cycles' },
};
const phaseSettings = (mode: TimerMode) =>
  Object.entries(PHASE_SETTINGS[mode] ?? {}) as [FieldName, string][];

const isFresh = ({ mode, remaining }: Timer) => mode !== 'stopwatch' && remaining === 0;

const countdownSeconds = (fields: TimerFields) =>
  readNumber(fields, 'hours') * 3600 + readNumber(fields, 'minutes') * 60 + readNumber(fields, 'seconds');

/** Why a run cannot begin with these fields; empty if it can. */
function startProblem(mode: TimerMode, fields: TimerFields): string {
  if (mode === 'countdown' && countdownSeconds(fields) <= 0) return 'Set at least 1 second, then press Start';
  const negative = phaseSettings(mode).find(([name]) => readNumber(fields, name) < 0);
  return negative ? `Set ${negative[1]} to 1 or more, then press Start` : '';
}

/** Says which settings a fresh start replaces by their defaults; empty for none. */
export function fallbackNotice(timer: Timer, fields: TimerFields): string {
  if (!isFresh(timer)) return '';
  return phaseSettings(timer.mode)
    .filter(([name]) => !Number.parseInt(fields(name), 10))
    .map(([name, label]) => `${label} must be 1 or more, so ${FALLBACKS[name]} is used.`)
    .join(' ');
}

/** Resumes, or starts afresh from the fields. If they allow no run, the status says why. */
export function start(timer: Timer, fields: TimerFields): void {
  const problem = isFresh(timer) && startProblem(timer.mode, fields);
  if (problem) {
    timer.status = problem;
    return;
  }
  if (!isFresh(timer)) timer.status = timer.phaseStatus;
  else if (timer.mode === 'countdown') beginPhase(timer, countdownSeconds(fields), 'Counting down...');
  else if (timer.mode === 'interval') {
    timer.intRound = 0;
    timer.intTotalRounds = readNumber(fields, 'rounds');
    beginWork(timer, fields);
  } else {
    timer.pomoCycle = 0;
    beginFocus(timer, fields, '1');
  }
  timer.running = true;
}

export const pause = (timer: Timer): void => finish(timer, 'Paused');

function handleIntervalEnd(timer: Timer, fields: TimerFields): void {
  if (timer.intPhase === 'rest') beginWork(timer, fields);
  else if (++timer.intRound >= timer.intTotalRounds) finish(timer, '🏁 All rounds complete!');
  else {
    timer.intPhase = 'rest';
    const status = `☕ Rest — Round ${timer.intRound} of ${timer.intTotalRounds}`;
    beginPhase(timer, readNumber(fields, 'rest') * 60, status);
  }
}

function handlePomodoroEnd(timer: Timer, fields: TimerFields): void {
  const cycles = readNumber(fields, 'cycles');
  if (timer.pomoPhase !== 'focus') {
    if (timer.pomoPhase === 'longBreak') timer.pomoCycle = 0;
    beginFocus(timer, fields, `${timer.pomoCycle + 1} of ${cycles}`);
  } else if (++timer.pomoCycle >= cycles) {
    const minutes = readNumber(fields, 'longBreak');
    timer.pomoPhase = 'longBreak';
    beginPhase(timer, minutes * 60, `☕ Long break — ${minutes} min`);
  } else {
    timer.pomoPhase = 'break';
    beginPhase(
      timer,
      readNumber(fields, 'break') * 60,
      `☕ Short break — Round ${timer.pomoCycle} of ${cycles}`,
    );
  }
}

/** One second. Answers whether it ended a phase. */
function tick(timer: Timer, fields: TimerFields): boolean {
  if (timer.mode === 'stopwatch') {
    timer.shownSeconds = ++timer.remaining;
    return false;
  }
  timer.shownSeconds = timer.remaining = Math.max(0, timer.remaining - 1);
  if (timer.totalSeconds > 0) timer.percentLeft = (timer.remaining / timer.totalSeconds) * 100;
  if (timer.remaining > 0) {
    if (timer.remaining <= 30) timer.tone = timer.remaining <= 10 ? 'danger' : 'warning';
    return false;
  }
  if (timer.mode === 'countdown') finish(timer, "⏰ Time's up!");
  else if (timer.mode === 'interval') handleIntervalEnd(timer, fields);
  else handlePomodoroEnd(timer, fields);
  return true;
}

/** Lets seconds pass, across the ends of phases. Answers whether any phase ended. */
export function advance(timer: Timer, seconds: number, fields: TimerFields): boolean {
  let hasEnded = false;
  for (let passed = 0; passed < seconds && timer.running; passed++) {
    if (tick(timer, fields)) hasEnded = true;
  }
  return hasEnded;
}
