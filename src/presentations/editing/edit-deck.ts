import { DEFAULTS, newSlide, type Slide } from '../../domain/presentations/deck';
import { autoSavePresentation } from '../saved/save-deck';
import { openSlides, picturesOf, render, state } from '../state';

/** Every operation ignores a position that names no slide or no point. */

/** Typing draws nothing: the field already shows the text. */
const fieldEditor =
  (field: 'title' | 'part' | 'visualDescription' | 'speakerNotes' | 'answer' | 'rationale') =>
  (position: number, text: string): void => {
    const slide = openSlides()[position];
    if (!slide) return;
    slide[field] = text;
    autoSavePresentation();
  };

export const handleEditSlideTitle = fieldEditor('title');
export const handleEditSlidePart = fieldEditor('part');
export const handleEditSlideVisual = fieldEditor('visualDescription');
export const handleEditSlideNotes = fieldEditor('speakerNotes');
export const handleEditSlideAnswer = fieldEditor('answer');
export const handleEditSlideRationale = fieldEditor('rationale');

const pointsWith = (position: number, point: number): string[] | undefined => {
  const points = openSlides()[position]?.contentPoints;
  return points?.[point] === undefined ? undefined : points;
};

export function handleEditSlidePoints(position: number, point: number, text: string): void {
  if (pointsWith(position, point)?.splice(point, 1, text)) autoSavePresentation();
}

function changed(): void {
  render();
  autoSavePresentation();
}

export function addPointToSlide(position: number): void {
  if (openSlides()[position]?.contentPoints.push(DEFAULTS.point)) changed();
}

export function removePointFromSlide(position: number, point: number): void {
  if (pointsWith(position, point)?.splice(point, 1)) changed();
}

function rearrange(change: (slides: Slide[]) => unknown): void {
  const slides = openSlides();
  change(slides);
  slides.forEach((slide, position) => {
    slide.slideNumber = position + 1;
  });
  state.currentSlideIndex = Math.min(state.currentSlideIndex, slides.length - 1);
  changed();
}

export function addNewSlide(): void {
  if (state.deck) rearrange(slides => slides.push(newSlide(slides.length)));
}

export function duplicateSlide(position: number): void {
  const slide = openSlides()[position];
  if (!slide) return;
  const copy = structuredClone(slide);
  const pictures = picturesOf(slide);
  Object.assign(picturesOf(copy), pictures, { used: { ...pictures.used }, isDrawing: {} });
  rearrange(slides => slides.splice(position + 1, 0, copy));
}

export function moveSlide(position: number, direction: string): void {
  const target = position + (direction === 'up' ? -1 : 1);
  if (!openSlides()[position] || !openSlides()[target]) return;
  rearrange(slides => slides.splice(target, 0, ...slides.splice(position, 1)));
}

export function deleteSlide(position: number): void {
  if (openSlides()[position] && openSlides().length > 1) rearrange(slides => slides.splice(position, 1));
}
