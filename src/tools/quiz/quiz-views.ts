/*
 * Turns a parsed quiz into lit-html templates: a card for each question and one table with the
 * answers and the total. Both views depend only on their arguments, so the screen and the answer
 * key printout can share the table. Texts go in as bindings, so markup inside an option or
 * explanation appears as plain characters.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import { totalPoints } from '../../domain/tools/quiz';
import type { GeneratedQuiz, QuizItem } from '../../domain/tools/quiz-reply';
import { withBreaks } from '../../ui/with-breaks';

const ESSAY_TYPES = ['Essay', 'Essay / Short Answer'];

/**
 * An empty `type` drops the label together with its dash. With type "Essay", number 3 and 5 points
 * the heading reads "Essay — Item 3 (5 pts)"; 1 point gives "pt".
 */
export const itemView = ({ type, number, points, question, options }: QuizItem): TemplateResult =>
  html`<div class="qg-item">
    <h3>${type && `${type} — `}Item ${number} <span>(${points} ${points > 1 ? 'pts' : 'pt'})</span></h3>
    <p class="qg-question">${withBreaks(question)}</p>
    ${options.length ? html`<ul class="qg-options">${options.map(option => html`<li>${option}</li>`)}</ul>` : nothing}
    ${ESSAY_TYPES.includes(type) ? html`<p class="qg-answer-space">Student answer space...</p>` : nothing}
  </div>`;

export const answerKeyView = (quiz: GeneratedQuiz): TemplateResult =>
  html`<h2 class="qg-key-title">Answer Key</h2>
    <table class="qg-key">
      <thead>
        <tr><th scope="col">#</th><th scope="col">Answer</th><th scope="col">Points</th></tr>
      </thead>
      <tbody>
        ${quiz.questions.map(
          ({ number, answer, explanation, points }) => html`<tr>
            <td>${number}</td>
            <td><strong>${withBreaks(answer)}</strong>${explanation ? html`<br /><small>${explanation}</small>` : nothing}</td>
            <td>${points}</td>
          </tr>`,
        )}
        <tr class="qg-total"><th scope="row" colspan="2">Total</th><td>${totalPoints(quiz)}</td></tr>
      </tbody>
    </table>`;
