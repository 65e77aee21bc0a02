/*
 * Draws an essay card: instructions, question, points and minimum length above an eight-row text
 * area and the set-answer bar.
 */
import { html, nothing } from 'lit-html';
import { minimumWords } from '../../../domain/question-format/minimum-words';
import { headerRow, howToAnswer, type Renderer, SET_ANSWER, setAnswerBar, textArea } from './parts';

const HOW = html`Write a complete essay answering the ESSAY question. Follow the minimum word count if specified,
then click ${SET_ANSWER} to lock in your answer.`;

export const renderEssayQuestion: Renderer = (question, globalIndex, localIndex = 0) => {
  // A minWords of 0 counts as none and gives way to what minimumWords returns for the question
  // text. If that is falsy too, no minimum is shown.
  const minimum = question.minWords || minimumWords(question.question ?? '');
  return html`
    ${howToAnswer(HOW, question, globalIndex, localIndex)}
    ${headerRow(globalIndex, `Q${globalIndex + 1}`, html`<strong>ESSAY:</strong> ${question.question}`)}
    <p class="essay-terms row">
      <strong>POINTS: ${Number.isFinite(question.points) ? question.points : 10}</strong>
      ${minimum ? html`<span>Minimum words: ${minimum}</span>` : nothing}
    </p>
    ${textArea(globalIndex, 8, 'Write your essay here...')} ${setAnswerBar(globalIndex)}
  `;
};
