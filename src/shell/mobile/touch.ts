import { afterAttempt, outsideAttempts } from '../attempt';

const KEYBOARD_OPENS_MS = 300;
const TEXT_FIELDS =
  'textarea, input:is(:not([type]), [type=text], [type=email], [type=password], [type=search], [type=tel], [type=url], [type=number])';

/** The class that marks a press, and what gets it. */
const PRESSED = {
  'touch-active': '.option-item, .matching-select-chip, .tab-segment-btn',
  'mobile-card-pressed': '.lesson-card, .student-row, .result-row, .live-student-card',
};

const SCROLL_LOCKERS = '[aria-modal], dialog, #dashboard-sidebar.active, .mobile-nav-drawer.active';

const isPhone = () => innerWidth <= 768;

function initAutoExpandTextareas(): void {
  for (const area of document.querySelectorAll('textarea')) {
    area.addEventListener('input', () => {
      if (!isPhone()) return;
      // While the field is measured, the page must not get shorter than its scroll position.
      area.style.marginBottom = `${area.offsetHeight}px`;
      area.style.height = 'auto';
      area.style.height = `${area.scrollHeight + 4}px`;
      area.style.marginBottom = '';
    });
  }
}

function initTouchFeedback(signal: AbortSignal): void {
  for (const [name, selector] of Object.entries(PRESSED)) {
    let pressed: Element | null = null;
    const release = () => {
      pressed?.classList.remove(name);
      pressed = null;
    };
    const press = ({ target }: Event) => {
      release();
      pressed = (target as Element).closest(selector);
      pressed?.classList.add(name);
    };
    document.addEventListener('pointerdown', press, { passive: true, signal });
    document.addEventListener('pointerup', release, { passive: true, signal });
    document.addEventListener('pointercancel', release, { passive: true, signal });
  }
}

/** The question screen places its own fields below the timer. */
function initSmoothKeyboardScroll(signal: AbortSignal): void {
  if (!isPhone()) return;
  const bringIntoView = ({ target }: Event) => {
    if (!(target instanceof Element) || !target.matches(TEXT_FIELDS)) return;
    setTimeout(() => {
      // The middle of a long text may be far from its caret, which the browser itself keeps in view.
      const isLong = target.clientHeight > (window.visualViewport?.height ?? innerHeight);
      if (target === document.activeElement && !isLong)
        target.scrollIntoView({ behavior: 'smooth', block: 'center' });
    }, KEYBOARD_OPENS_MS);
  };
  document.addEventListener('focusin', bringIntoView, { signal });
}

/** Frees a scroll lock that was left behind, but not that of an open dialog or drawer. */
function initAndroidScrollGuard(): void {
  document.documentElement.classList.add('scroll-guard');
  addEventListener('resize', () => {
    if ([...document.querySelectorAll(SCROLL_LOCKERS)].some(element => element.getClientRects().length))
      return;
    document.body.style.overflow = '';
    document.documentElement.style.overflow = '';
  });
}

export function initTouchAids(): void {
  initAutoExpandTextareas();
  // Its class restyles the whole page, which would hold up a student's press.
  afterAttempt(initAndroidScrollGuard);
  outsideAttempts(initTouchFeedback);
  outsideAttempts(initSmoothKeyboardScroll);
}
