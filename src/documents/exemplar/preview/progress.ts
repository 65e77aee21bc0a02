/*
 * Draws the waiting panel for a running request: a clock, a percentage and a list of steps.
 * Everything shown comes from one shared progress record and the fixed step list. After
 * startPreviewProgress, one interval redraws the panel each second and another moves the step on.
 * completePreviewProgress shows the finished state but leaves the panel on screen, so the view
 * must still be switched afterwards. stopPreviewProgress ends the timers and switches the view
 * itself.
 */
import book from 'icon:book-bookmark';
import bullseye from 'icon:bullseye';
import check from 'icon:check';
import clipboard from 'icon:clipboard-check';
import diagram from 'icon:diagram-project';
import cap from 'icon:graduation-cap';
import puzzle from 'icon:puzzle-piece';
import { html, render } from 'lit-html';
import { delay } from '../../../core/delay';
import { formatMinutes } from '../../../domain/basics/clock';
import { byId } from '../../../ui/elements';
import type { ExemplarRequest } from '../form/form';
import { state } from '../state';
import { spinner } from '../status';
import { showInPreview, turnToPreview } from './preview';

/** The server reports no progress: the page times these by itself. */
const GENERATION_STEPS = [
  {
    title: 'Curriculum Alignment & Competency Analysis',
    description: 'Validating learning area, grade level mapping, DepEd trimester, and MELC codes...',
    percent: 15,
    icon: cap,
  },
  {
    title: 'Unpacking Learning Standards & SMART Objectives',
    description: 'Formulating Cognitive, Affective, and Psychomotor objectives aligned with MATATAG...',
    percent: 32,
    icon: bullseye,
  },
  {
    title: 'Synthesizing Section I & II (Standards & APA References)',
    description:
      'Building Content/Performance Standards, Domain Behaviors, and verified learning resources...',
    percent: 50,
    icon: book,
  },
  {
    title: 'Developing Section III Teaching Procedures & Activities',
    description: 'Generating Fact or Bluff review items, Hulangguhit discovery boxes, and Vocabulary...',
    percent: 70,
    icon: puzzle,
  },
  {
    title: 'Structuring Worked Examples, SWOT Analysis & Day 2 Plan',
    description: 'Constructing duties breakdown, 2x2 SWOT Organizer matrix, and action roadmap...',
    percent: 88,
    icon: diagram,
  },
  {
    title: 'Constructing Section IV Formative Assessment & Reflection',
    description: 'Formulating Coach Your Peer criteria, 5 MCQs with rationales, and Teacher Remarks...',
    percent: 96,
    icon: clipboard,
  },
];

/**
 * Kept out of GENERATION_STEPS so that it gets no line in the list. It is drawn once the step
 * index has passed the last entry.
 */
const COMPLETE = {
  title: '16-Page Official Lesson Exemplar Complete!',
  description: 'Rendering print-ready DepEd MATATAG tables and dynamic components...',
  percent: 100,
  icon: check,
};

/**
 * With six steps, the last one is reached after five moves, about 11 seconds, and the panel then
 * stays at 96% until the request ends.
 */
const STEP_MS = 2200;
const COMPLETE_MS = 500;

/**
 * There is a single record, so only one run can be shown at a time. `step` goes from 0 to the
 * length of GENERATION_STEPS, where that last value means complete.
 */
const progress = { subject: '', step: 0, startedAt: 0, timers: [] as ReturnType<typeof setInterval>[] };

/**
 * performance.now() never runs backwards, so a change of the system clock does not disturb the
 * elapsed time.
 */
const clock = () => formatMinutes((performance.now() - progress.startedAt) / 1000);

/**
 * Positions count from zero here, as map passes them. At step 2, items 0 and 1 are done, item 2 is
 * working and the rest are pending. At step 6 no position is left to match, so all are done.
 */
function stepItem({ title }: { title: string }, position: number) {
  const [look, mark, word] =
    position < progress.step
      ? ['ok', check, 'Done']
      : position === progress.step
        ? ['info', spinner, 'Working...']
        : ['soft', html`<span class="pending-mark"></span>`, 'Pending'];
  return html`<li id="gen-step-item-${position}" class=${look}>${mark}<span>${title}</span><strong>${word}</strong></li>`;
}

function drawProgress(): void {
  const isComplete = progress.step === GENERATION_STEPS.length;
  // One past the end of the list is undefined, which selects COMPLETE. The "OF 6" in the badge is
  // fixed text and must be changed along with the number of steps.
  const { title, description, percent, icon } = GENERATION_STEPS[progress.step] ?? COMPLETE;
  render(
    html`
      <div class="row apart nowrap">
        <div>
          <h2>MATATAG AI Engine <span id="gen-timer-badge" class="badge number">${clock()}</span></h2>
          <p id="gen-subject-topic" class="soft">${progress.subject}</p>
        </div>
        <p class="number"><strong id="gen-pct-display">${percent}%</strong><br /><span class="hint">Progress</span></p>
      </div>
      <div class="progress"><div id="gen-progress-fill" .style=${`width: ${percent}%`}></div></div>
      <div class="gen-current">
        <span id="gen-current-icon">${icon}</span>
        <div>
          <p class="row">
            <span id="gen-step-badge" class="badge info">${isComplete ? 'COMPLETE' : `STEP ${progress.step + 1} OF 6`}</span>
            <span id="gen-provider-badge" class="hint">Powered by Ovrana Online AI</span>
          </p>
          <h3 id="gen-step-title">${title}</h3>
          <p id="gen-step-desc" class="hint">${description}</p>
        </div>
      </div>
      <h3>Official 16-Page DepEd Document Assembly</h3>
      <ol id="gen-stepper-list" class="columns">${GENERATION_STEPS.map(stepItem)}</ol>
      <p class="row apart hint">
        <span id="gen-telemetry-text">${
          isComplete
            ? 'Exemplar successfully validated and formatted!'
            : `Deep synthesis: ${title.toLowerCase()}...`
        }</span>
        <span>DO 9, s. 2026 Aligned · SY 2026-2027</span>
      </p>`,
    byId('exemplar-generating-state'),
  );
}

function updateStepUI(step: number): void {
  progress.step = step;
  drawProgress();
}

function stopTimers(): void {
  // splice(0) empties the list while handing over its timers, so a second call finds nothing to
  // clear.
  for (const timer of progress.timers.splice(0)) clearInterval(timer);
}

export function startPreviewProgress({ subject, topic }: ExemplarRequest): void {
  // Must come before the list of timers is replaced: the handles of an earlier run would be lost,
  // and its intervals would go on drawing.
  stopTimers();
  progress.subject = `${subject || 'Lesson'} · ${topic || 'Curriculum Standards'}`;
  progress.startedAt = performance.now();
  // The first interval keeps the clock moving between steps. The second stops at the last index,
  // 5, so time alone never shows the document as complete.
  progress.timers = [
    setInterval(drawProgress, 1000),
    setInterval(() => updateStepUI(Math.min(progress.step + 1, GENERATION_STEPS.length - 1)), STEP_MS),
  ];
  // Draws the first step before the panel is shown, so nothing of an earlier run appears.
  // startedAt is already set, as the clock is read during this draw.
  updateStepUI(0);
  showInPreview('progress');
  // The button is at the foot of a long form, and the panel at the head of its column.
  byId('exemplar-generating-state').scrollIntoView({ block: 'nearest' });
  turnToPreview();
}

/** Ends when the teacher has had a moment to see that every step is done. */
export async function completePreviewProgress(): Promise<void> {
  // The timers have to stop first. A late tick would compute min(7, 5) and put the finished panel
  // back to the last step.
  stopTimers();
  updateStepUI(GENERATION_STEPS.length);
  await delay(COMPLETE_MS);
}

/**
 * An earlier exemplar that is still held comes back into view; without one, the empty state does.
 */
export function stopPreviewProgress(): void {
  stopTimers();
  showInPreview(state.currentExemplarData ? 'document' : 'empty');
}
