/*
 * Draws the generator's page from the shared `state`, which it only reads: change `state` first,
 * then call `renderGenerator`. That picks one of four views, and `renderView` shows its section,
 * hides the other three and lets the panel modules fill it. The sections are found by id in the
 * page's own markup; lit-html draws just the notice of the quality check here. The whole drawing
 * runs inside `keepFocus`, whose callback finds a new place for a focus that was lost with the old
 * view.
 */
import { render as draw, html, nothing } from 'lit-html';
import { findById, setShown, updateElementText } from '../ui/elements';
import { keepFocus } from '../ui/keep-focus';
import { renderQualityScore } from './editing/quality-card';
import { renderSlidesGrid } from './editing/slide-cards';
import { renderInputPanel } from './intake/input-panel';
import { renderSlideshow } from './slideshow/slideshow';
import { type OpenDeck, type QualityCheckResult, REMARKS_LISTED, shownCheck, state } from './state';

function setPressed(button: Element | null, className: string, isPressed: boolean): void {
  button?.classList.toggle(className, isPressed);
  button?.classList.toggle('btn-primary', isPressed);
  button?.setAttribute('aria-pressed', String(isPressed));
}

/**
 * The order of the tests matters: a skipped check is reported as such before its empty results
 * could pass for a clean deck. Remarks without a changed slide still get the full notice, which
 * then says "none".
 */
function checkView({ skipped, error, fixesApplied, changedSlides, provider = '' }: QualityCheckResult) {
  if (skipped) return html`<p class="notice warn">⚠ AI quality check skipped: ${error || 'unavailable'}</p>`;
  if (!changedSlides && !fixesApplied.length)
    return html`<p class="notice ok">✓ AI quality check passed — no fixes needed</p>`;
  const name = provider === 'workers' ? 'Workers AI' : provider.startsWith('google') ? 'Gemini' : 'AI';
  // Remarks beyond the limit shrink to one line. Were REMARKS_LISTED 3, five fixes would give
  // three lines and "...and 2 more"; with three or fewer, `more` is not above 0 and the line is
  // left out.
  const more = fixesApplied.length - REMARKS_LISTED;
  const lines = [...fixesApplied.slice(0, REMARKS_LISTED), ...(more > 0 ? [`...and ${more} more`] : [])];
  return html`<div class="notice ok plain">
    ✓ ${name} checked the slides and changed ${changedSlides || 'none'} of them. ${lines.length ? 'Its remarks:' : nothing}
    <ul>${lines.map(line => html`<li>${line}</li>`)}</ul>
    What you typed yourself stays as it is.
  </div>`;
}

function renderProgress(): void {
  // What an export's check has remarked stays for a while, but not in place of a batch that goes on.
  const batchProgress = state.isExporting ? null : state.generateAllProgress;
  // With neither a batch nor an export this is empty, and the bar falls back to 0% and
  // "Processing...".
  const progress = batchProgress ?? state.exportProgress;
  const [fill, info] = [findById('ppt-progress-bar-fill'), findById('ppt-quality-check-info')];
  setShown('ppt-progress-bar-container', progress);
  if (!fill || !info) return;
  const percent = `${progress?.percent ?? 0}%`;
  updateElementText('ppt-progress-bar-text', progress?.text ?? 'Processing...');
  updateElementText('ppt-progress-bar-pct', percent);
  fill.style.width = percent;
  const check = shownCheck();
  info.hidden = !check;
  // Drawn even without a check, so that the last notice does not linger in the hidden element.
  draw(check ? checkView(check) : nothing, info);
}

function renderResultPanel(deck: OpenDeck): void {
  const { subject, topic, originalWriters } = deck.presentationData;
  updateElementText('ppt-subject-badge', subject);
  updateElementText('ppt-session-badge', deck.session);
  updateElementText('ppt-topic-title', topic);
  updateElementText('ppt-authors', originalWriters);
  // Compares identity, not content: a copy of the researched deck would not get the banner.
  setShown('ppt-research-banner', deck === state.researchedDeck);
  setPressed(findById('ppt-view-mode-btn'), 'active', !state.isEditing);
  setPressed(findById('ppt-edit-mode-btn'), 'active', state.isEditing);
  renderProgress();
  renderQualityScore();
}

/** On phones, the buttons take the progress box out of view. */
const isBoxInView = () =>
  findById('ppt-progress-bar-container') !== null && matchMedia('(min-width: 40rem)').matches;

/** Where no progress box shows, the message line carries the export's progress. */
function renderMessage(showsProgress: boolean): void {
  const { errorMsg, isMessageGood, exportProgress } = state;
  // An error message goes before progress, even where the box is out of view.
  const text = errorMsg || (showsProgress ? '' : (exportProgress?.text ?? ''));
  const tone = errorMsg ? (isMessageGood ? 'ok' : 'danger') : 'info';
  findById('ppt-error')?.setAttribute('class', `notice ${tone}`);
  setShown('ppt-error', text);
  // Progress and good news get no close button; only a failure is dismissed by hand.
  setShown('ppt-error-close', tone === 'danger');
  updateElementText('ppt-error-text', text);
}

type View = 'saved' | 'loading' | 'result' | 'input';

function renderView(view: View): void {
  const { activeTab, deck } = state;
  for (const tab of document.querySelectorAll<HTMLElement>('#ppt-tabs > button')) {
    setPressed(tab, 'ppt-tab-active', tab.dataset.arg === activeTab);
  }
  renderMessage(view === 'result' && isBoxInView());
  setShown('ppt-saved-section', view === 'saved');
  setShown('ppt-loading', view === 'loading');
  updateElementText('ppt-loading-stage', state.loadingStage);
  setShown('ppt-result-panel', view === 'result');
  setShown('ppt-input-panel', view === 'input');
  if (view === 'input') renderInputPanel();
  // `deck` is set here, since `renderGenerator` picks 'result' only with a deck.
  if (view === 'result') renderResultPanel(deck!);
  // Without a deck the grid is emptied, which frees its pictures.
  if (view === 'result' || !deck) renderSlidesGrid();
  renderSlideshow();
}

/**
 * Where the focus goes when a change of view took away the element that held it.
 */
const FOCUS_IN: Record<View, string> = {
  saved: '.ppt-tab-active',
  loading: '#ppt-loading h3',
  result: '#ppt-topic-title',
  input: '#ppt-drop-zone button',
};

function moveFocusInto(view: View, lost: Element): void {
  const find = (selector: string) => document.querySelector<HTMLElement>(selector);
  if (lost.id === 'ppt-error-close') {
    // The message floats: a pointer may dismiss it twenty slides down, and stays there.
    find('.ppt-tab-active')?.focus({ preventScroll: true });
    // `:focus-visible` usually matches after use of the keyboard, so a keyboard user is brought to
    // the tab, while a pointer's page stays put.
    find('.ppt-tab-active:focus-visible')?.scrollIntoView({ block: 'nearest' });
    return;
  }
  // Back from loading to the input, the focus goes to the generate button for another try. If that
  // is missing or disabled, the view's usual target takes it.
  const retry = view === 'input' && lost.closest('#ppt-loading') && find('#ppt-generate-btn:enabled');
  (retry || find(FOCUS_IN[view]))?.focus();
}

export function renderGenerator(): void {
  const { activeTab, deck, isLoading } = state;
  // The saved tab wins over a running load, and a load over an open deck: with both a deck and
  // `isLoading`, 'loading' shows.
  const view = activeTab === 'saved' ? 'saved' : isLoading ? 'loading' : deck ? 'result' : 'input';
  keepFocus(
    () => renderView(view),
    lost => {
      // Slide cards and the slideshow place the focus themselves.
      if (lost.closest('.ppt-app') && (view !== 'result' || !lost.closest('#ppt-slides-grid')))
        moveFocusInto(view, lost);
    },
  );
}
