/*
 * Starts and ends the slideshow and turns swipes, keys and the slide menu into moves. Every move
 * made here goes through `setSlide`, which keeps the index inside the deck and redraws only the
 * slideshow, while starting and stopping redraw the whole screen. `listenToSlideshow` must run
 * just once: a second key listener would move two slides for each press.
 */
import { clamp } from '../../domain/basics/clamp';
import { eventValue, findById } from '../../ui/elements';
import { openSlides, render, state } from '../state';
import { closePresenterView } from './presenter';
import { fitSlide, renderSlideshow } from './slideshow';

const SWIPE_PX = 60;

export function startPresentation(): void {
  if (!state.deck) console.warn('startPresentation called with no presentationData');
  else Object.assign(state, { isSlideShowActive: true, currentSlideIndex: 0 });
  render();
}

export function stopPresentation(): void {
  state.isSlideShowActive = false;
  closePresenterView();
  render();
}

/**
 * In a deck of five slides, index 5 becomes 4, so going on from the last slide stays there.
 */
export function setSlide(index: number): void {
  state.currentSlideIndex = clamp(index, 0, openSlides().length - 1);
  renderSlideshow();
}

export const nextSlide = (): void => setSlide(state.currentSlideIndex + 1);
export const prevSlide = (): void => setSlide(state.currentSlideIndex - 1);

/**
 * Undefined while the current touch can't be a swipe. A second finger fires `touchstart` again and
 * so clears it.
 */
let swipeStart: { x: number; y: number } | undefined;

/** Two fingers zoom, and a table that is wider than the slide scrolls. */
export function handleTouchStart({ touches }: TouchEvent): void {
  const { clientX: x, clientY: y, target } = touches[0];
  const table = (target as Element).closest('.ppt-table');
  const isScroll = table && table.scrollWidth > table.clientWidth;
  swipeStart = touches.length > 1 || isScroll ? undefined : { x, y };
}

export function handleTouchEnd({ changedTouches }: TouchEvent): void {
  if (!swipeStart) return;
  const { clientX, clientY } = changedTouches[0];
  const distance = swipeStart.x - clientX;
  // Sideways travel must exceed both 60 pixels and the vertical travel: 100 left and 40 down goes
  // to the next slide, 100 left and 120 down does nothing.
  if (Math.abs(distance) <= Math.max(SWIPE_PX, Math.abs(swipeStart.y - clientY))) return;
  if (distance > 0) nextSlide();
  else prevSlide();
}

const MOVES: Record<string, () => void> = {
  ArrowRight: nextSlide,
  ' ': nextSlide,
  Spacebar: nextSlide,
  ArrowLeft: prevSlide,
  // A presenter's remote
  PageDown: nextSlide,
  PageUp: prevSlide,
  // Its "Play", which would load the page anew
  F5: () => {},
};

export function listenToSlideshow(): void {
  const overlay = findById('ppt-slideshow-modal');
  overlay?.addEventListener('touchstart', handleTouchStart, { passive: true });
  overlay?.addEventListener('touchend', handleTouchEnd, { passive: true });
  // The option values are positions from 0, so "3" opens the fourth slide.
  findById('ppt-slide-select')?.addEventListener('change', event => setSlide(Number(eventValue(event))));
  addEventListener('resize', fitSlide);
  document.addEventListener('keydown', event => {
    if (!state.isSlideShowActive) return;
    if (event.key === 'Escape') stopPresentation();
    // Other keys keep their usual effect. F5 has an empty move so that it passes this test and is
    // stopped below.
    if (!MOVES[event.key]) return;
    event.preventDefault();
    MOVES[event.key]();
  });
}
