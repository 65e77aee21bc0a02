import { shorten } from '../../domain/presentations/deck';
import { openSlides } from '../state';
import {
  generateAllImages,
  generateSlideBackground,
  generateSlideVisual,
  providerOf,
  triggerSequentialBackgroundGeneration,
} from './draw-pictures';

interface GateContext {
  slideIndex?: number;
  kind: string;
  label: string;
}

/** A page with an ad network's interstitial lets that start each Workers AI drawing. */
function withAdGate(action: () => unknown, context: GateContext): void {
  const { adsterraInterstitial } = window as {
    adsterraInterstitial?: { show(action: () => unknown, context: GateContext): void };
  };
  const slide = openSlides()[context.slideIndex ?? -1];
  if (adsterraInterstitial && providerOf(slide) === 'workers') adsterraInterstitial.show(action, context);
  else action();
}

const slideAdLabel = (position: number, kindLabel: string) =>
  `${kindLabel} — Slide ${position + 1}: ${shorten(openSlides()[position]?.title || 'Slide', 38)}`;

export function pptGenerateSlideVisualWithAd(slideIndex: number, prompt?: string): void {
  const label = slideAdLabel(slideIndex, 'Visual Graphic');
  withAdGate(() => generateSlideVisual(slideIndex, prompt), { slideIndex, kind: 'visual', label });
}

export function pptGenerateSlideBackgroundWithAd(slideIndex: number): void {
  const label = slideAdLabel(slideIndex, 'Background Image');
  withAdGate(() => generateSlideBackground(slideIndex), { slideIndex, kind: 'background', label });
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
