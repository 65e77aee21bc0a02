/*
 * Draws the open deck as a grid of cards, for reading or, while `state.isEditing` is set, for
 * editing. The controls call the operations of `edit-deck`; those that change the number or order
 * of slides or points redraw the grid, while typing only writes to the slide. Buttons that act on
 * a whole card, or remove a point, then call `focusCard`, which relies on the grid being redrawn
 * by that time.
 */
import down from 'icon:arrow-down';
import up from 'icon:arrow-up';
import copy from 'icon:copy';
import plus from 'icon:plus';
import trash from 'icon:trash';
import { render as draw, html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { DEFAULTS, newSlide, type Slide } from '../../domain/presentations/deck';
import { usablePicture } from '../../domain/presentations/pictures';
import { type DesignTemplate, PLAIN_TEMPLATE } from '../../domain/presentations/templates';
import { eventValue, findById } from '../../ui/elements';
import { visualSegmentHtml } from '../pictures/visual-segment';
import { pointsView } from '../points-view';
import { getSelectedTemplate, openSlides, picturesOf, state } from '../state';
import { slideColors } from '../theme';
import {
  addPointToSlide,
  deleteSlide,
  duplicateSlide,
  handleEditSlideAnswer,
  handleEditSlideNotes,
  handleEditSlidePoints,
  handleEditSlideRationale,
  handleEditSlideTitle,
  moveSlide,
  removePointFromSlide,
} from './edit-deck';
import { renderWebResearchSection } from './research-view';

/** Puts the focus on the first of these controls that the card at `position` offers, and so brings it into view. */
export function focusCard(position: number, ...selectors: string[]): void {
  // A position past the end means the last card: after the fifth of five slides is deleted,
  // position 4 becomes 3.
  const card = findById('ppt-slides-grid')?.children[Math.min(position, openSlides().length - 1)];
  // Searched one by one, because a joined selector would find the first match in the document's
  // order, not in the order of preference. Any enabled button is the last resort, as when "Move
  // up" has brought a card to the top and is now disabled.
  const controls = [...selectors, 'button'].map(selector =>
    card?.querySelector<HTMLElement>(`${selector}:enabled`),
  );
  const control = controls.find(Boolean);
  control?.focus();
  // `focus` scrolls nothing where the button has had the focus before its card moved.
  control?.scrollIntoView({ block: 'nearest' });
}

/** A card that moves or goes takes the focus with it; `focusAt` is the card where it goes on. */
function tool(label: string, icon: TemplateResult, act: () => void, focusAt: number, isDisabled = false) {
  // Acts first and looks for the card afterwards, since `focusAt` is a position in the changed
  // deck.
  const press = () => {
    act();
    focusCard(focusAt, `[title="${label}"]`);
  };
  return html`<button type="button" title=${label} aria-label=${label} ?disabled=${isDisabled} @click=${press}>${icon}</button>`;
}

/** What a slide holds that a new one doesn't. */
const isWritten = (slide: Slide): boolean => {
  // Blank texts are left out, so a slide whose fields were merely emptied doesn't count as
  // written.
  const texts = ({ title, contentPoints, answer, rationale, speakerNotes, webResearch }: Slide) =>
    [title, ...contentPoints, answer, rationale, speakerNotes, webResearch].filter(text => text.trim());
  // The texts of a new slide and the point that `addPointToSlide` puts in don't count either, so
  // such a slide goes without a question.
  const usual = [...texts(newSlide(0)), DEFAULTS.point];
  const { visual, background } = picturesOf(slide);
  return (
    Boolean(usablePicture(visual) || usablePicture(background)) ||
    texts(slide).some(text => !usual.includes(text))
  );
};

function askToDelete(slide: Slide, position: number): void {
  // An empty title adds nothing: at position 2 the question is just "Delete slide 3?" and the
  // warning.
  const question = `Delete slide ${position + 1}${slide.title.trim() && `, "${slide.title.trim()}"`}? It can't be brought back.`;
  // The number of slides is tested first, so nobody is asked about a slide that can't go. Refusing
  // leaves the deck as it is.
  if (openSlides().length > 1 && (!isWritten(slide) || confirm(question))) deleteSlide(position);
}

/**
 * The fourth argument of `tool` follows the card: a moved one is found one place up or down, and
 * after a deletion the next slide has taken over the same position.
 */
const headerView = (
  slide: Slide,
  position: number,
  { topicMotif }: DesignTemplate,
) => html`<div class="row nowrap ppt-card-header">
  <p class="row">
    <strong>${slide.part}</strong>
    ${topicMotif ? html`<span class="ppt-motif">${topicMotif}</span>` : nothing}
    <span>Slide ${slide.slideNumber}</span>
  </p>
  <div class="ppt-card-tools">
    ${tool('Move up', up, () => moveSlide(position, 'up'), position - 1, position === 0)}
    ${tool('Move down', down, () => moveSlide(position, 'down'), position + 1, position === openSlides().length - 1)}
    ${tool('Duplicate slide', copy, () => duplicateSlide(position), position)}
    ${tool('Delete slide', trash, () => askToDelete(slide, position), position)}
  </div>
</div>`;

/**
 * Typing changes the box without a redraw, so `live` compares with what the box holds now. A text
 * that is already there isn't written again, and one that returns to the value drawn last still
 * is.
 */
const textEditor = (
  label: string,
  rows: number,
  text: string,
  write: (text: string) => void,
) => html`<label class="field">
  <span class="label">${label}</span>
  <textarea class="input" rows=${rows} .value=${live(text)} @input=${(event: Event) => write(eventValue(event))}></textarea>
</label>`;

/** Points are plain texts, so these tell whose a row is: after a removal, no other point takes it over. */
const rowKeys = new WeakMap<Slide, object[]>();

/**
 * The handlers keep the position and point numbers of this drawing, so every change of order or
 * number has to be followed by a redraw.
 */
function editorView(slide: Slide, position: number) {
  // The list starts empty and is filled while the rows are drawn; a point added at the end gets a
  // new key there. It belongs to the slide object, so it survives redraws and moves.
  const keys = rowKeys.get(slide) ?? [];
  rowKeys.set(slide, keys);
  const remove = (point: number) => {
    // The key has to go before the redraw. With points A, B and C, removing B must leave the first
    // and third keys, so that C keeps its own row and focus; otherwise C would take over the row
    // of B.
    keys.splice(point, 1);
    removePointFromSlide(position, point);
    // The following point has moved up and now bears the removed one's number, so its button is
    // next. After the last point there is none, and "Add bullet point" takes the focus.
    const next = `[aria-label="Point ${point + 1} of slide ${position + 1}"] + button`;
    focusCard(position, next, '.ppt-add-point');
  };
  const pointRow = (text: string, point: number) => html`<div class="row nowrap ppt-point-editor">
    <span aria-hidden="true">•</span>
    <textarea
      class="input"
      rows="2"
      aria-label="Point ${point + 1} of slide ${position + 1}"
      .value=${live(text)}
      @input=${(event: Event) => handleEditSlidePoints(position, point, eventValue(event))}
    ></textarea>
    <button class="btn btn-icon" type="button" title="Remove point" aria-label="Remove point" @click=${() => remove(point)}>×</button>
  </div>`;
  return html`<div class="ppt-card-content">
    <input
      class="input ppt-title-editor"
      aria-label="Title of slide ${position + 1}"
      .value=${live(slide.title)}
      @input=${(event: Event) => handleEditSlideTitle(position, eventValue(event))}
    />
    ${repeat(slide.contentPoints, (_, point) => (keys[point] ??= {}), pointRow)}
    <button class="btn ppt-add-point" type="button" @click=${() => addPointToSlide(position)}>${plus} Add bullet point</button>
    ${textEditor('Answer', 2, slide.answer, text => handleEditSlideAnswer(position, text))}
    ${textEditor('Rationale', 2, slide.rationale, text => handleEditSlideRationale(position, text))}
    ${textEditor('Speaker notes', 5, slide.speakerNotes, text => handleEditSlideNotes(position, text))}
  </div>`;
}

/**
 * An empty title leaves no heading behind.
 */
const readingView = (slide: Slide) => html`<div class="ppt-card-content">
  ${slide.title ? html`<h4 dir="auto">${slide.title}</h4>` : nothing} ${pointsView(slide, '💡')}
</div>`;

function cardView(slide: Slide, position: number, template: DesignTemplate) {
  const background = usablePicture(picturesOf(slide).background);
  // With the plain template the card gets no inline colours; otherwise they also depend on whether
  // a picture lies behind the text.
  const style = state.deck?.templateId === PLAIN_TEMPLATE ? '' : slideColors(template, Boolean(background));
  return html`<div class="ppt-slide-card ${background ? 'ppt-has-bg' : ''}" role="group" aria-label="Slide ${position + 1}" .style=${style}>
    ${headerView(slide, position, template)}
    <div class="ppt-card-body">
      ${background ? html`<img class="ppt-backdrop" src=${background} alt="" decoding="async" />` : nothing}
      ${state.isEditing ? editorView(slide, position) : readingView(slide)}
    </div>
    ${renderWebResearchSection(slide)}
    <div class="ppt-visual-segment">${visualSegmentHtml(slide, position)}</div>
  </div>`;
}

/** Only newer browsers have `field-sizing`. In the others the boxes are told the height of their texts. */
const fitTexts = (grid: HTMLElement, boxes: HTMLElement[]): void => {
  // A shortened text gives its room back. Without a fixed height, the page would jump while that is measured.
  grid.style.minHeight = `${grid.offsetHeight}px`;
  // Clearing, measuring and setting are separate passes: mixed in one loop, each measurement would
  // force the browser to lay out the page again. A height left in place would also keep
  // `scrollHeight` from shrinking.
  for (const box of boxes) box.style.minHeight = '';
  const heights = boxes.map(box => box.scrollHeight);
  boxes.forEach((box, at) => {
    box.style.minHeight = `${heights[at] + 2}px`;
  });
  // Released once the boxes have their heights, so that the grid can become smaller again.
  grid.style.minHeight = '';
};

/** Keyed by slide: a redraw keeps the focus, and a moved card its decoded pictures. */
export function renderSlidesGrid(): void {
  const grid = findById('ppt-slides-grid');
  const template = getSelectedTemplate();
  const viewOf = (slide: Slide, position: number) => cardView(slide, position, template);
  // The slide object is the key, so it must not stand in the deck twice; `duplicateSlide`
  // therefore inserts a clone.
  const cards = repeat(openSlides(), slide => slide, viewOf);
  if (!grid) return;
  draw(cards, grid);
  if (CSS.supports('field-sizing: content')) return;
  // Set as a property, so a redraw replaces the handler instead of adding another. Input events
  // bubble up to the grid, and only the box typed in is measured.
  grid.oninput = ({ target }) => fitTexts(grid, [target as HTMLElement]);
  // Comes after the drawing, as the texts must be in their boxes to be measured.
  fitTexts(grid, [...grid.querySelectorAll('textarea')]);
}
