import { areQuestionsOnDisplay } from '../screen';

const byId = (id: string) => document.getElementById(id);

function fixedBar(): HTMLElement {
  const bar = byId('ovr-fixed-quizbar') ?? document.createElement('div');
  bar.id = 'ovr-fixed-quizbar';
  bar.role = 'region';
  bar.ariaLabel = 'Time left and violations';
  if (!bar.isConnected) document.body.append(bar);
  return bar;
}

/** The live elements move, so whoever updates them by their ids finds them in either place. */
function mount(): void {
  const timer = byId('sticky-timer');
  const counter = byId('violation-counter');
  if (!timer || !counter) return;
  const bar = fixedBar();
  if (timer.parentElement !== bar) bar.prepend(timer);
  if (counter.parentElement !== bar) bar.append(counter);
  bar.hidden = false;
}

function unmount(): void {
  const bar = byId('ovr-fixed-quizbar');
  if (!bar || bar.hidden) return;
  const timer = bar.querySelector('#sticky-timer');
  const counter = bar.querySelector('#violation-counter');
  if (timer) byId('assessment-header')?.prepend(timer);
  if (counter) byId('violation-counter-container')?.append(counter);
  bar.hidden = true;
}

const CHECK_MS = 900;
let nextCheck: ReturnType<typeof setTimeout> | undefined;

function check(): void {
  clearTimeout(nextCheck);
  if (areQuestionsOnDisplay() && byId('assessment-header')!.getBoundingClientRect().top < -4) {
    mount();
    // No observer reports that a header which is out of view has been hidden.
    nextCheck = setTimeout(check, CHECK_MS);
  } else unmount();
}

/**
 * Keeps time and violations in view where the header can't stay at the top: on a phone held sideways it
 * would take half the screen.
 */
export function stickyQuizBar(): void {
  const header = byId('assessment-header');
  if (!header) {
    setTimeout(stickyQuizBar, 2000);
    return;
  }
  new IntersectionObserver(check).observe(header);
  window.addEventListener('scroll', check, { passive: true });
  window.addEventListener('resize', check, { passive: true });
}
