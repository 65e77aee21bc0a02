/*
 * Turns graded answers into the review that a student reads, as lit-html templates. `answerReview`
 * splits the list into essays and the rest, and `renderAnswerBlock` hands an essay to `essayBlock`
 * and renders the other types itself. It does no grading and does not check whether the review may
 * be shown: the caller decides that and supplies the matching pairs.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import type { Question } from '../../domain/question-format/question';
import { essayPoints } from '../../domain/results/grading';
import { matchedChoice, type matchingPairs } from '../../domain/results/matching-pairs';
import type { GradedAnswer, GradedList } from '../../domain/results/result-types';

/**
 * `B` and `4` give "B) 4"; an empty letter gives "- 4".
 */
const withLetter = (letter: string, text: string) => `${letter ? `${letter})` : '-'} ${text}`;

function essayState(answer: GradedAnswer): { edge: string; words: TemplateResult } {
  const max = essayPoints(answer);
  // A missing score becomes the text "undefined" or "null", which parses to NaN and means pending.
  // A score of 0 is a number and therefore counts as reviewed.
  const score = Number.parseFloat(String(answer.essayScore));
  if (Number.isNaN(score)) {
    return {
      edge: 'accent',
      words: html`<p>⏳ Pending teacher review</p>
        <p class="soft">Max points: ${max}</p>`,
    };
  }
  // With a maximum of 10, a score of 10 gets `ok`, 7 gets `warn` and 0 gets `danger`. The first
  // word names the CSS variable for the edge of the block.
  const [edge, sign, line] =
    score === max
      ? ['ok', '✅', 'Full marks awarded']
      : score > 0 && score < max
        ? ['warn', '⚠️', 'Partial credit awarded']
        : ['danger', '❌', 'No points awarded'];
  return {
    edge,
    words: html`<p>${sign} <strong>Score: ${score} / ${max} points</strong></p>
      <p class="soft">${line}</p>`,
  };
}

function essayBlock(answer: GradedAnswer, number: number): TemplateResult {
  const { edge, words } = essayState(answer);
  return html`<article class="answer" .style=${`--edge: var(--${edge})`}>
    <h3>Q${number} (Essay): <span class="answer-text">${answer.question}</span></h3>
    <p>📝 Your answer:</p>
    <p class="answer-text answer-essay">${answer.selected || 'No answer'}</p>
    ${words}
  </article>`;
}

/** What the student reads of one answer. All texts keep their line breaks. */
function renderAnswerBlock(answer: GradedAnswer, pair?: Question): TemplateResult {
  // The index counts from 0 in the student's order, so number 3 stays Q3 even when essays are
  // moved to the top.
  const number = (answer._originalIndex ?? 0) + 1;
  if (answer.type === 'essay') return essayBlock(answer, number);
  const hasLetters = answer.type === 'multiple-choice' || answer.type === 'true-false';
  const text = (letter: string, words: string) =>
    hasLetters ? withLetter(letter, words) : matchedChoice(words, pair);
  const givenAnswer = text(answer.selectedLetter, answer.selected || 'No answer');
  const correctAnswer = text(answer.correctLetter, answer.correct || 'N/A');
  // Compared strictly, so an answer without a verdict is shown as not correct.
  const isCorrect = answer.isCorrect === true;
  return html`<article class="answer" .style=${`--edge: var(--${isCorrect ? 'ok' : 'danger'})`}>
    <h3>
      Q${number}: <span class="answer-text">${answer.question}${pair?.leftItem ? ` — ${pair.leftItem}` : ''}</span>
      ${answer.type ? html`<span class="soft small">(${answer.type})</span>` : nothing}
    </h3>
    <p>${isCorrect ? '✅' : '❌'} Your answer: <strong class="answer-text">${givenAnswer}</strong></p>
    ${
      isCorrect
        ? html`<p class="soft">Perfect! 🎉</p>`
        : html`${answer.isRepeated ? html`<p class="soft">This answer already has its point.</p>` : nothing}
          <p>✓ Correct answer: <strong class="answer-text">${correctAnswer}</strong></p>`
    }
  </article>`;
}

/** Essays first: they are what the student is waiting for. Every answer keeps its own number. */
export function answerReview(answers: GradedList, pairs: ReturnType<typeof matchingPairs>): TemplateResult {
  // The answer object itself is the key, so `pairs` has to be built from the very objects in
  // `answers` and not from copies.
  const block = (answer: GradedAnswer) => renderAnswerBlock(answer, pairs.get(answer));
  const essays = answers.filter(({ type }) => type === 'essay');
  const others = answers.filter(({ type }) => type !== 'essay');
  return html`
    <h2>📋 Answer Review:</h2>
    ${essays.map(block)}
    ${essays.length && others.length ? html`<hr class="answer-divider" />` : nothing}
    ${others.map(block)}
  `;
}
