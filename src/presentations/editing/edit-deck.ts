/*
 * Changes the slides of the open deck in place. Typing goes through `fieldEditor` or
 * `replacePoint` and only writes and saves; adding, removing and moving also redraw. Each
 * successful edit ends in `noteEdit`, which withdraws the deck's checked mark and saves.
 */
import { DEFAULTS, markTyped, newSlide, type Slide } from '../../domain/presentations/deck';
import { autoSavePresentation } from '../saved/save-deck';
import { openSlides, picturesOf, render, state } from '../state';

/** Every operation ignores a position that names no slide or no point. */

function noteEdit(slide?: Slide, field?: keyof Slide): void {
  if (slide && field) markTyped(slide, field);
  // The `!` relies on the callers: each has found a slide or tested `state.deck` before.
  state.deck!.presentationData.isChecked = false;
  autoSavePresentation();
}

/** Typing draws nothing: the field already shows the text. */
const fieldEditor =
  (field: 'title' | 'part' | 'visualDescription' | 'speakerNotes' | 'answer' | 'rationale') =>
  (position: number, text: string): void => {
    const slide = openSlides()[position];
    if (!slide) return;
    slide[field] = text;
    noteEdit(slide, field);
  };

export const handleEditSlideTitle = fieldEditor('title');
export const handleEditSlidePart = fieldEditor('part');
export const handleEditSlideVisual = fieldEditor('visualDescription');
export const handleEditSlideNotes = fieldEditor('speakerNotes');
export const handleEditSlideAnswer = fieldEditor('answer');
export const handleEditSlideRationale = fieldEditor('rationale');

/** Puts `texts` in the place of a point. */
function replacePoint(position: number, point: number, ...texts: string[]): void {
  const slide = openSlides()[position];
  // Compared with `undefined`, so that an emptied point can still be edited or removed.
  if (slide?.contentPoints[point] === undefined) return;
  // One text replaces the point; none at all removes it.
  slide.contentPoints.splice(point, 1, ...texts);
  noteEdit(slide, 'contentPoints');
}

export const handleEditSlidePoints = (position: number, point: number, text: string): void =>
  replacePoint(position, point, text);

export function addPointToSlide(position: number): void {
  const slide = openSlides()[position];
  // `push` returns the new length, at least 1, so this stops only where there is no slide.
  if (!slide?.contentPoints.push(DEFAULTS.point)) return;
  noteEdit(slide, 'contentPoints');
  render();
}

export function removePointFromSlide(position: number, point: number): void {
  replacePoint(position, point);
  render();
}

function rearrange(change: (slides: Slide[]) => unknown): void {
  const slides = openSlides();
  change(slides);
  slides.forEach((slide, position) => {
    slide.slideNumber = position + 1;
  });
  // Keeps the index inside the deck: with five slides and index 4, a deletion leaves four slides
  // and index 3.
  state.currentSlideIndex = Math.min(state.currentSlideIndex, slides.length - 1);
  noteEdit();
  render();
}

export function addNewSlide(): void {
  if (state.deck) rearrange(slides => slides.push(newSlide(slides.length)));
}

export function duplicateSlide(position: number): void {
  const slide = openSlides()[position];
  if (!slide) return;
  const copy = structuredClone(slide);
  const pictures = picturesOf(slide);
  // Pictures are looked up by slide, so the clone's record is filled separately. `used` gets an
  // object of its own, and `isDrawing` starts empty because what is being drawn was asked for by
  // the original.
  Object.assign(picturesOf(copy), pictures, { used: { ...pictures.used }, isDrawing: {} });
  rearrange(slides => slides.splice(position + 1, 0, copy));
}

export function moveSlide(position: number, direction: string): void {
  const target = position + (direction === 'up' ? -1 : 1);
  if (!openSlides()[position] || !openSlides()[target]) return;
  // The inner `splice` runs first, so `target` counts in the shortened list: moving B down in A,
  // B, C takes it from 1 and inserts it at 2, which gives A, C, B.
  rearrange(slides => slides.splice(target, 0, ...slides.splice(position, 1)));
}

export function deleteSlide(position: number): void {
  // The last slide stays, so the deck never becomes empty this way.
  if (openSlides()[position] && openSlides().length > 1) rearrange(slides => slides.splice(position, 1));
}
