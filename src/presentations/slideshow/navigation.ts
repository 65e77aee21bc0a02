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

export function setSlide(index: number): void {
  state.currentSlideIndex = clamp(index, 0, openSlides().length - 1);
  renderSlideshow();
}

export const nextSlide = (): void => setSlide(state.currentSlideIndex + 1);
export const prevSlide = (): void => setSlide(state.currentSlideIndex - 1);

let touchStartX = 0;

export function handleTouchStart({ touches }: TouchEvent): void {
  touchStartX = touches[0].clientX;
}

export function handleTouchEnd({ changedTouches }: TouchEvent): void {
  const distance = touchStartX - changedTouches[0].clientX;
  if (distance > SWIPE_PX) nextSlide();
  if (distance < -SWIPE_PX) prevSlide();
}

const MOVES: Record<string, () => void> = {
  ArrowRight: nextSlide,
  ' ': nextSlide,
  Spacebar: nextSlide,
  ArrowLeft: prevSlide,
  // A presenter's remote
  PageDown: nextSlide,
  PageUp: prevSlide,
};

export function listenToSlideshow(): void {
  const overlay = findById('ppt-slideshow-modal');
  overlay?.addEventListener('touchstart', handleTouchStart, { passive: true });
  overlay?.addEventListener('touchend', handleTouchEnd, { passive: true });
  findById('ppt-slide-select')?.addEventListener('change', event => setSlide(Number(eventValue(event))));
  addEventListener('resize', fitSlide);
  document.addEventListener('keydown', event => {
    if (!state.isSlideShowActive) return;
    if (event.key === 'Escape') stopPresentation();
    if (!MOVES[event.key]) return;
    event.preventDefault();
    MOVES[event.key]();
  });
}
