/*
 * Draws the current slide on an overlay that covers the rest of the page. `renderSlideshow` reads
 * `state` on each call and decides whether to cover the page, redraw the slide or give the page
 * back, so callers change `state` first and then call it. The undo function from `cover` is kept
 * for the length of the show. Fitting the text comes last, since it measures what has been drawn.
 */
import key from 'icon:key';
import { render as draw, html, nothing } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { keepScreenOn } from '../../core/device/screen-lock';
import type { Slide } from '../../domain/presentations/deck';
import { usablePicture } from '../../domain/presentations/pictures';
import { PLAIN_TEMPLATE } from '../../domain/presentations/templates';
import { closeOnBack } from '../../ui/close-on-back';
import { findById, updateElementText } from '../../ui/elements';
import { safeSetValue } from '../elements';
import { pointsView } from '../points-view';
import { getSelectedTemplate, type OpenDeck, picturesOf, state } from '../state';
import { slideColors } from '../theme';

/**
 * The first limit is for one column, the second for two.
 */
const SMALLEST_SCALES = [0.7, 0.5];

/** Nobody scrolls a projected slide: the type shrinks until the slide holds its text, in two columns at last. */
export function fitSlide(): void {
  const content = findById('ppt-slideshow-stage')?.querySelector<HTMLElement>('.ppt-show-content');
  if (!content) return;
  // Without a table, the content's own width is checked.
  const table = content.querySelector('.ppt-table') ?? content;
  // The first pass also takes away the columns left by an earlier fit. The second starts at full
  // size again, as two columns may hold larger type than one.
  for (const [at, smallest] of SMALLEST_SCALES.entries()) {
    content.classList.toggle('ppt-in-columns', at > 0);
    for (let scale = 1; scale >= smallest; scale -= 0.05) {
      content.style.setProperty('--ppt-fit', String(scale));
      // Reading these sizes makes the browser lay out the slide with the scale just set. If no
      // scale fits, the smallest one tried stays, in two columns.
      if (content.scrollHeight <= content.clientHeight && table.scrollWidth <= table.clientWidth) return;
    }
  }
}

function toggleAnswer({ currentTarget }: Event): void {
  const button = currentTarget as HTMLElement;
  // `toggleAttribute` returns whether `hidden` is now set, hence the negation: the first press
  // removes it, gets false and writes "true". The answer must stay the button's next sibling.
  button.setAttribute('aria-expanded', String(!button.nextElementSibling!.toggleAttribute('hidden')));
  fitSlide();
  // On a phone, a long slide scrolls even in its smallest type.
  button.parentElement!.scrollIntoView({ block: 'nearest' });
}

const answerView = ({ answer, rationale }: Slide) => html`<div class="ppt-answer">
  <button type="button" aria-expanded="false" @click=${toggleAnswer}>${key} Reveal Answer</button>
  <div hidden>
    <p><strong>Correct Answer:</strong> ${answer}</p>
    ${rationale ? html`<p class="ppt-rationale"><em>Rationale:</em> ${rationale}</p>` : nothing}
  </div>
</div>`;

/** In capitals "misconceptionAlert" would run together, so each word has a box of its own. */
const contentTypeView = ({ contentType }: Slide) =>
  html`<span class="ppt-show-type one-line">${contentType.split(/(?=[A-Z][a-z])/).map(word => html`<span>${word}</span>`)}</span>`;

/**
 * The plain template gets neither colours nor a header. The layout attribute is left out without a
 * picture, and an answer of mere spaces gets no button.
 */
function slideView(slide: Slide, deck: OpenDeck) {
  const template = getSelectedTemplate(deck);
  const isPlain = deck.templateId === PLAIN_TEMPLATE;
  const visual = usablePicture(picturesOf(slide).visual);
  const background = usablePicture(picturesOf(slide).background);
  const style = isPlain ? '' : slideColors(template, Boolean(background));
  return html`<div class="ppt-show-slide ${background ? 'ppt-has-bg' : ''}" .style=${style}>
    ${background ? html`<img class="ppt-backdrop" src=${background} alt="" />` : nothing}
    ${isPlain ? nothing : html`<p class="ppt-show-header"><span class="one-line">${slide.part}</span> ${contentTypeView(slide)}</p>`}
    <div class="ppt-show-content" data-layout=${visual ? template.contentLayout : nothing} tabindex="0">
      <div class="stack ppt-show-text">
        ${slide.title ? html`<h3 dir="auto">${slide.title}</h3>` : nothing} ${pointsView(slide, '💡 THINK-PAIR-SHARE')}
        ${slide.answer.trim() ? answerView(slide) : nothing}
      </div>
      ${visual ? html`<img class="ppt-show-picture" src=${visual} alt="Slide visual" />` : nothing}
    </div>
  </div>`;
}

/** Gives the page back; set while the slideshow covers it. */
let uncover: (() => void) | undefined;

function cover(overlay: HTMLElement): () => void {
  const cameFrom = document.activeElement as HTMLElement | null;
  // Parts that were inert before are left out, so that uncovering doesn't wake them. The overlay
  // has to be a direct child of `body`, or it would become inert with its parent.
  const covered = [...document.querySelectorAll<HTMLElement>('body > :not([inert])')].filter(
    part => part !== overlay,
  );
  const setCovered = (isCovered: boolean) => {
    keepScreenOn(isCovered);
    overlay.hidden = !isCovered;
    document.body.style.overflow = isCovered ? 'hidden' : '';
    for (const part of covered) part.inert = isCovered;
    // Comes last, because neither a hidden nor an inert element can take the focus.
    (isCovered ? overlay : cameFrom)?.focus({ preventScroll: true });
  };
  setCovered(true);
  const exit = overlay.querySelector<HTMLElement>('[data-action="pptStopPresentation"]')!;
  // Goes back through the exit button, so that both ways out run the same code.
  const releaseBack = closeOnBack(() => exit.click());
  return () => {
    releaseBack();
    setCovered(false);
  };
}

export function renderSlideshow(): void {
  const { deck, currentSlideIndex: position } = state;
  const [overlay, stage] = [findById('ppt-slideshow-modal'), findById('ppt-slideshow-stage')];
  if (!overlay || !stage) return;
  const { slides = [], topic } = deck?.presentationData ?? {};
  const slide = slides[position];
  // A missing deck or slide ends the show as well. Without a cover there is nothing to undo, so
  // repeated calls do no harm.
  if (!state.isSlideShowActive || !deck || !slide) {
    uncover?.();
    uncover = undefined;
    draw(nothing, stage);
    return;
  }

  // Only the first draw covers the page. A second `cover` would find the other parts already inert
  // and remember an element of the overlay as the place to return to.
  uncover ??= cover(overlay);
  updateElementText('ppt-slide-top-part', slide.part);
  updateElementText('ppt-slide-top-topic', `${topic} - ${deck.session}`);
  updateElementText('ppt-slide-counter', `Slide ${position + 1} of ${slides.length}`);
  const options = slides.map((_, index) => html`<option value=${index}>Slide ${index + 1}</option>`);
  // The options must exist before the value is set, since a select can't take a value that it has
  // no option for.
  draw(options, findById('ppt-slide-select')!);
  safeSetValue('ppt-slide-select', String(position));
  findById('ppt-prev-btn')?.toggleAttribute('disabled', position === 0);
  findById('ppt-next-btn')?.toggleAttribute('disabled', position === slides.length - 1);
  // Keyed: another slide starts with its answer hidden, while a picture that arrives leaves it shown.
  draw(keyed(slide, slideView(slide, deck)), stage);
  // A disabled button swallows the keys that it has the focus for.
  if (!overlay.querySelector(':focus:not(:disabled)')) overlay.focus();
  // Needs the overlay visible and the slide drawn: hidden content measures 0 and would seem to fit
  // at full size.
  fitSlide();
}
