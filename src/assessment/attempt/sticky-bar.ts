import { findById } from '../../ui/elements';
import { areQuestionsOnDisplay } from '../screen';

function fixedBar(): HTMLElement {
  const bar = findById('ovr-fixed-quizbar') ?? document.createElement('div');
  bar.id = 'ovr-fixed-quizbar';
  bar.role = 'region';
  bar.ariaLabel = 'Time left and violations';
  bar.translate = false;
  if (!bar.isConnected) document.body.append(bar);
  return bar;
}

/** The live elements move, so whoever updates them by their ids finds them in either place. */
function mount(): void {
  const timer = findById('sticky-timer');
  const counter = findById('violation-counter');
  if (!timer || !counter) return;
  const bar = fixedBar();
  if (timer.parentElement !== bar) bar.prepend(timer);
  if (counter.parentElement !== bar) bar.append(counter);
  bar.hidden = false;
}

function unmount(): void {
  const bar = findById('ovr-fixed-quizbar');
  if (!bar || bar.hidden) return;
  const timer = bar.querySelector('#sticky-timer');
  const counter = bar.querySelector('#violation-counter');
  if (timer) findById('assessment-header')?.prepend(timer);
  if (counter) findById('violation-counter-container')?.append(counter);
  bar.hidden = true;
}

/** As in `question-screen.css`. */
const HEADER_SCROLLS = '(max-height: 26rem)';
const CHECK_MS = 900;
let nextCheck: ReturnType<typeof setTimeout> | undefined;

function check(): void {
  clearTimeout(nextCheck);
  if (areQuestionsOnDisplay() && findById('assessment-header')!.getBoundingClientRect().top < -4) {
    mount();
    // No observer reports that a header which is out of view has been hidden.
    nextCheck = setTimeout(check, CHECK_MS);
  } else unmount();
}

const focusedInQuestions = () => document.querySelector('#quiz-questions :focus');

/**
 * A phone that is turned keeps what stood at its top edge in place. That is the header, which then scrolls back
 * up with the page. So the focus is brought into view again, or the card that the student has scrolled on to.
 */
function keepPlaceWhenTurned(headerScrolls: MediaQueryList): void {
  let place: { card?: Element; scrolledPast: Element | null } | undefined;
  let isSideways = headerScrolls.matches;
  window.addEventListener('scrollend', () => {
    // The turn's own scrolling ends before the turn is reported.
    if (headerScrolls.matches !== isSideways) return;
    const focused = focusedInQuestions();
    const box = focused?.getBoundingClientRect();
    place = {
      card: [...document.querySelectorAll('#quiz-questions .question-card')].find(
        card => card.getBoundingClientRect().bottom > innerHeight / 2,
      ),
      scrolledPast: box && (box.bottom < 0 || box.top > innerHeight) ? focused : null,
    };
  });
  headerScrolls.onchange = () => {
    isSideways = headerScrolls.matches;
    const focused = focusedInQuestions();
    const target = focused && focused !== place?.scrolledPast ? focused : (place?.card ?? focused);
    target?.scrollIntoView({ block: 'nearest' });
  };
}

/**
 * Keeps time and violations in view where the header can't stay at the top: on a phone held sideways it
 * would take half the screen.
 */
export function stickyQuizBar(): void {
  const header = findById('assessment-header');
  if (!header) {
    setTimeout(stickyQuizBar, 2000);
    return;
  }
  const observer = new IntersectionObserver(check);
  const headerScrolls = matchMedia(HEADER_SCROLLS);
  // Where the header is sticky there is nothing to watch, and watching costs every frame some time.
  const watch = () => {
    if (headerScrolls.matches) {
      observer.observe(header);
      window.addEventListener('scroll', check, { passive: true });
      check();
    } else {
      observer.disconnect();
      window.removeEventListener('scroll', check);
      unmount();
    }
  };
  window.addEventListener('resize', watch, { passive: true });
  watch();
  keepPlaceWhenTurned(headerScrolls);
}
