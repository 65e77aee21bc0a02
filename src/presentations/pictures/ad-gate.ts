/*
 * Puts an ad in front of the drawing of slide pictures when the page has one to show and the
 * provider in force is Workers AI; otherwise the drawing starts at once. The exported functions
 * wrap one slide's picture, or a run over the whole deck, into an action with a label, and
 * withAdGate either hands both to the ad or just runs the action.
 */
import { shorten } from '../../domain/basics/text';
import type { PictureKind } from '../../domain/presentations/pictures';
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

/** A page with an ad network's interstitial lets that start each Workers AI drawing. */
function withAdGate(action: () => unknown, context: GateContext): void {
  const { adsterraInterstitial } = window as {
    adsterraInterstitial?: { show(action: () => unknown, context: GateContext): void };
  };
  // Whole-deck runs carry no slideIndex, so -1 finds no slide and providerOf answers with the
  // general setting.
  const slide = openSlides()[context.slideIndex ?? -1];
  if (adsterraInterstitial && providerOf(slide) === 'workers') adsterraInterstitial.show(action, context);
  else action();
}

/** The slide is taken at the press: while an ad shows, the deck may change. */
function drawWithAd(slideIndex: number, kind: PictureKind, kindLabel: string, prompt?: string): void {
  const slide = openSlides()[slideIndex];
  const label = `${kindLabel} — Slide ${slideIndex + 1}: ${shorten(slide?.title || 'Slide', 38)}`;
  // If the slide has left the deck before the action runs, drawPicture returns without drawing.
  withAdGate(() => drawPicture(slide, kind, prompt), { slideIndex, kind, label });
}

export const pptGenerateSlideVisualWithAd = (slideIndex: number, prompt?: string): void =>
  drawWithAd(slideIndex, 'visual', 'Visual Graphic', prompt);

export const pptGenerateSlideBackgroundWithAd = (slideIndex: number): void =>
  drawWithAd(slideIndex, 'background', 'Background Image');

export function pptGenerateAllImagesWithAd(): void {
  withAdGate(generateAllImages, { kind: 'all-visuals', label: 'All Slide Visual Graphics' });
}

export function pptGenerateAllBackgroundsWithAd(): void {
  withAdGate(triggerSequentialBackgroundGeneration, {
    kind: 'all-backgrounds',
    label: 'All Slide Backgrounds',
  });
}
