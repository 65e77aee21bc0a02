/*
 * Scores the open deck and draws the result into its card. `scoreDeck` does the counting; this
 * code tells it which slides have a picture and turns its marks into percentages and colours.
 * Without a card nothing is drawn, and without a score the card is hidden.
 */
import { render as draw, html } from 'lit-html';
import { usablePicture } from '../../domain/presentations/pictures';
import { type DeckQuality, type DeckQualityItem, scoreDeck } from '../../domain/presentations/quality-score';
import { findById } from '../../ui/elements';
import { openSlides, picturesOf } from '../state';

/**
 * A slide counts as illustrated with a usable visual or a usable background.
 */
export function calculateDeckQuality(): DeckQuality | null {
  return scoreDeck(openSlides(), slide => {
    const { visual, background } = picturesOf(slide);
    return Boolean(usablePicture(visual) ?? usablePicture(background));
  });
}

/**
 * Ends of CSS variable names, as in `--ok`; the keys must equal the labels that `scoreDeck` gives.
 */
const GRADE_COLORS = { Excellent: 'ok', Good: 'accent-strong', Fair: 'warn', 'Needs Work': 'danger' };

function itemView({ label, detail, value, max }: DeckQualityItem) {
  // The colour follows the rounded figure: 7 of 15 is 46.67, so 47 and `danger`, while 79.5
  // already counts as 80 and `ok`.
  const percent = Math.round((value / max) * 100);
  const color = percent >= 80 ? 'ok' : percent >= 50 ? 'accent-strong' : 'danger';
  return html`<li>
    <p class="ppt-progress-line small">
      <span><strong>${label}</strong> — ${detail}</span>
      <span class="number"><strong>${value}</strong>/${max}</span>
    </p>
    <div class="progress"><div .style=${`width: ${percent}%; background: var(--${color})`}></div></div>
  </li>`;
}

export function renderQualityScore(): void {
  const card = findById('ppt-quality-score');
  if (!card) return;
  const quality = calculateDeckQuality();
  card.hidden = !quality;
  if (!quality) return;
  const { score, label, totalSlides, estimatedMinutes, slidesWithImages, slidesWithNotes, breakdown } =
    quality;
  draw(
    html`<div class="row nowrap ppt-score-head" .style=${`color: var(--${GRADE_COLORS[label]})`}>
        <strong class="ppt-score-figure"><span class="visually-hidden">Deck quality: </span>${score}</strong>
        <p>
          <strong>${label}</strong><br />
          <span class="soft small">${totalSlides} slides · ~${estimatedMinutes} min · ${slidesWithImages} images · ${slidesWithNotes} with notes</span>
        </p>
      </div>
      <ul class="columns">${breakdown.map(itemView)}</ul>`,
    card,
  );
}
