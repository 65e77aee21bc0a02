import { render as draw, html, nothing } from 'lit-html';
import { formatMinutes } from '../../domain/basics/clock';
import { legibleOn } from '../../domain/presentations/colors';
import type { Slide } from '../../domain/presentations/deck';
import { prepareDocument } from '../../ui/print/print-window';
import tableCss from '../points-table.css?inline';
import { pointsList } from '../points-view';
import { getSelectedTemplate, openSlides, state } from '../state';
import css from './presenter.css?inline';
import { renderSlideshow } from './slideshow';

/** The slide pane's colour in `presenter.css`. */
const PANE = '1e293b';

let presenter: { window: Window; root: HTMLElement } | undefined;
let presenterElapsed = 0;
let presenterTimerInterval: ReturnType<typeof setInterval> | undefined;

function showTime(): void {
  const reading = formatMinutes(presenterElapsed / 1000);
  if (presenter && !presenter.window.closed)
    presenter.root.querySelector('#ppt-presenter-timer')?.replaceChildren(reading);
}

/** Goes on from the last reading. */
function startTimer(): void {
  if (presenterTimerInterval) return;
  // Not `Date`: a device corrects its clock when it finds a network.
  const presenterStartTime = performance.now() - presenterElapsed;
  presenterTimerInterval = setInterval(() => {
    presenterElapsed = performance.now() - presenterStartTime;
    showTime();
  }, 1000);
}

/** Stops the timer. The window stays open: it is on the teacher's own screen. */
export function closePresenterView(): void {
  clearInterval(presenterTimerInterval);
  presenterTimerInterval = undefined;
}

function openWindow(): typeof presenter {
  const opened = window.open('', 'ppt_presenter', 'width=1200,height=750');
  if (!opened) return undefined;
  const { document: target } = opened;
  const root = target.createElement('main');
  // After a reload of this page, the window of that name still shows what the last one drew.
  target.body.replaceChildren(root);
  prepareDocument(target, css + tableCss);
  // A presenter's remote. Its "Play" is F5, which would empty this window.
  target.onkeydown = event => {
    if (!/^(Page(Up|Down)|F5)$/.test(event.key)) return;
    event.preventDefault();
    if (event.key !== 'F5') move(event.key === 'PageDown' ? 1 : -1);
  };
  return { window: opened, root };
}

function presenterView(slide: Slide, position: number, count: number, topic: string) {
  const partColor = legibleOn(PANE, getSelectedTemplate().colors.secondary);
  return html`<header>
      <h1>${topic}</h1>
      <span id="ppt-presenter-timer" role="timer"></span>
    </header>
    <section class="slide" tabindex="0" aria-label="Slide">
      <p class="part" .style=${`color: #${partColor}`}>${slide.part}</p>
      <h2 dir="auto">${slide.title}</h2>
      ${pointsList(slide)}
    </section>
    <section class="notes" tabindex="0" aria-label="Speaker Notes">
      <h2>Speaker Notes</h2>
      <p dir="auto">${slide.speakerNotes || 'No speaker notes for this slide.'}</p>
      ${
        slide.answer
          ? html`<p class="answer"><strong>Answer:</strong> ${slide.answer}${slide.rationale && ` — ${slide.rationale}`}</p>`
          : nothing
      }
    </section>
    <footer>
      <button type="button" ?disabled=${position === 0} @click=${presenterPrev}>← Previous</button>
      <span>Slide ${position + 1} of ${count}</span>
      <button type="button" ?disabled=${position === count - 1} @click=${presenterNext}>Next →</button>
    </footer>`;
}

function renderPresenterWindow(): void {
  const { deck, currentSlideIndex: position } = state;
  const slide = openSlides()[position];
  if (!deck || !slide) return;
  const { topic, slides } = deck.presentationData;
  startTimer();
  // A reload leaves the window open, with another document.
  if (presenter?.window.closed || presenter?.window.document !== presenter?.root.ownerDocument)
    presenter = undefined;
  presenter ??= openWindow();
  if (!presenter) return;
  presenter.window.document.title = `Presenter View - ${topic}`;
  draw(presenterView(slide, position, slides.length, topic), presenter.root);
  // At either end of the deck, the button that was pressed is disabled.
  if (presenter.window.document.activeElement?.matches(':disabled'))
    presenter.root.querySelector<HTMLElement>('button:enabled')?.focus();
  showTime();
}

export function openPresenterView(): void {
  closePresenterView();
  presenterElapsed = 0;
  renderPresenterWindow();
  presenter?.window.focus();
}

function move(step: number): void {
  if (openSlides()[state.currentSlideIndex + step]) state.currentSlideIndex += step;
  renderPresenterWindow();
  renderSlideshow();
}

export const presenterNext = (): void => move(1);
export const presenterPrev = (): void => move(-1);
