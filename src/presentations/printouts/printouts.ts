/*
 * Renders a deck as a handout, a worksheet or a teacher script into a print window that is already
 * open. showPrintout picks the body by kind, derives colors that are legible on white paper, lends
 * the styles to the window's document and then shows the page. Printing starts by itself after a
 * short delay, and a button on the page offers it again.
 */
import { html, nothing } from 'lit-html';
import { legibleOn, SCREEN_CONTRAST } from '../../domain/presentations/colors';
import { isWorksheetSlide, type Slide } from '../../domain/presentations/deck';
import type { DesignTemplate } from '../../domain/presentations/templates';
import { lendStyles } from '../../ui/print/lend-styles';
import type { PrintWindow } from '../../ui/print/print-window';
import tableCss from '../points-table.css?inline';
import { pointsList } from '../points-view';
import type { OpenDeck } from '../state';
import { colorVariables } from '../theme';
import css from './printouts.css?inline';

/**
 * Counted from the moment the content is shown, not from when the window was opened.
 */
const PRINT_AFTER_MS = 500;
const PAPER = 'FFFFFF';
const SCRIPT_COLORS = { primary: '4F46E5', text: '1F2937' };
/** The file's title slide is number 1. */
const FIRST_NUMBER = 2;

const titleAndPoints = (slide: Slide) => html`<h2 dir="auto">${slide.title}</h2> ${pointsList(slide)}`;

/**
 * Numbers run on from the title slide: the deck's first slide, at position 0, is printed as 2.
 */
const handout = (slides: Slide[]) =>
  slides.map(
    (slide, position) => html`<section class="framed">
      <p class="bar"><span class="part">${slide.part}</span> <span>${position + FIRST_NUMBER}</span></p>
      ${titleAndPoints(slide)}
      ${slide.answer ? html`<p class="answer"><strong>Answer:</strong> ${slide.answer}</p>` : nothing}
      <p class="teacher-notes"><strong>Teacher Notes:</strong><br /><span class="notes" dir="auto">${slide.speakerNotes}</span></p>
    </section>`,
  );

/**
 * Questions are counted after filtering: if only the third and seventh slides qualify, they become
 * Question 1 and Question 2.
 */
const worksheet = (slides: Slide[]) => html`<p class="fields">
    ${['Name: ', 'Section: ', 'Date: '].map(label => html`<span>${label}</span>`)}
  </p>
  ${slides.filter(isWorksheetSlide).map(
    (slide, index) => html`<section class="framed">
      <p class="bar">Question ${index + 1} - ${slide.part}</p>
      ${titleAndPoints(slide)}
      <div class="lines"><div></div><div></div><div></div></div>
    </section>`,
  )}`;

/**
 * The rationale is printed only behind an answer; a slide without an answer shows neither.
 */
const script = (slides: Slide[]) =>
  slides.map(
    ({ title, part, speakerNotes, answer, rationale }, position) => html`<section>
      <h2>Slide ${position + FIRST_NUMBER}: ${title}</h2>
      <p class="part">${part}</p>
      <p class="notes" dir="auto">${speakerNotes || 'No notes provided.'}</p>
      ${answer ? html`<p class="key"><strong>Answer Key:</strong> ${answer}${rationale && ` — ${rationale}`}</p>` : nothing}
    </section>`,
  );

/**
 * The keys are the accepted kinds and also the class on the main element, so renaming one affects
 * the stylesheet and the callers.
 */
const BODIES = { handout, worksheet, script };

export function showPrintout(
  target: PrintWindow,
  kind: keyof typeof BODIES,
  deck: OpenDeck,
  template: DesignTemplate,
): void {
  const { topic, subject, gradeLevel, slides } = deck.presentationData;
  // The script keeps its own fixed colors whatever the template; the other two kinds follow the
  // template.
  const { primary, text } = kind === 'script' ? SCRIPT_COLORS : template.colors;
  // A dark template's text is light, and the paper stays white.
  const colors = colorVariables({
    primary,
    onPrimary: legibleOn(primary, PAPER),
    heading: legibleOn(PAPER, primary),
    text: legibleOn(PAPER, text, SCREEN_CONTRAST),
  });
  // Handout pages get 1.5 cm margins, the worksheet and script 2 cm.
  lendStyles(
    target.window.document,
    `${css} ${tableCss} :root { ${colors} } @page { size: A4; margin: ${kind === 'handout' ? 1.5 : 2}cm; }`,
  );
  // Empty header fields are filtered out before joining, so a deck without a grade level leaves no
  // dangling bullet.
  target.show(html`<main class=${kind}>
    <header>
      <h1>${topic}</h1>
      <p>${[subject, deck.session, gradeLevel].filter(Boolean).join(' • ')}</p>
      ${kind === 'script' ? html`<p><em>Teacher Script — ${slides.length} slides</em></p>` : nothing}
    </header>
    ${BODIES[kind](slides)}
    <button type="button" @click=${() => target.window.print()}>Print / Save as PDF</button>
  </main>`);
  // The window can be closed during the delay, and then nothing is printed.
  setTimeout(() => target.window.closed || target.print(), PRINT_AFTER_MS);
}
