import { shorten } from '../../domain/presentations/deck';
import { openSlides } from '../state';
import {
  drawPicture,
  generateAllImages,
  providerOf,
  triggerSequentialBackgroundGeneration,
} from './draw-pictures';

interface GateContext {
  slideIndex?: number;
  kind: string;
  label: string;
}

const isWorkersAIProvider = (position = -1) => providerOf(openSlides()[position]) === 'workers';

/** A page with an ad network's interstitial lets that start each Workers AI drawing. */
function withAdGate(action: () => unknown, context: GateContext): void {
  const { adsterraInterstitial } = window as {
    adsterraInterstitial?: { show(action: () => unknown, context: GateContext): void };
  };
  if (adsterraInterstitial && isWorkersAIProvider(context.slideIndex))
    adsterraInterstitial.show(action, context);
  else action();
}

const slideAdLabel = (position: number, kindLabel: string) =>
  `${kindLabel} — Slide ${position + 1}: ${shorten(openSlides()[position]?.title || 'Slide', 38)}`;

// The slide is taken at the press: while an ad shows, the deck may change.
export function pptGenerateSlideVisualWithAd(slideIndex: number, prompt?: string): void {
  const slide = openSlides()[slideIndex];
  const label = slideAdLabel(slideIndex, 'Visual Graphic');
  withAdGate(() => drawPicture(slide, 'visual', prompt), { slideIndex, kind: 'visual', label });
}

export function pptGenerateSlideBackgroundWithAd(slideIndex: number): void {
  const slide = openSlides()[slideIndex];
  const label = slideAdLabel(slideIndex, 'Background Image');
  withAdGate(() => drawPicture(slide, 'background'), { slideIndex, kind: 'background', label });
}

export function pptGenerateAllImagesWithAd(): void {
  withAdGate(generateAllImages, { kind: 'all-visuals', label: 'All Slide Visual Graphics' });
}

export function pptGenerateAllBackgroundsWithAd(): void {
  withAdGate(triggerSequentialBackgroundGeneration, {
    kind: 'all-backgrounds',
    label: 'All Slide Backgrounds',
  });
}
