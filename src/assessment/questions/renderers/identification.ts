import { html } from 'lit-html';
import { headerRow, howToAnswer, type Renderer, SET_ANSWER, setAnswerBar, textBox } from './parts';

const HOW = html`Type your answer in UPPERCASE letters in the text box provided, then click ${SET_ANSWER} to lock
in your answer and unlock the next question.`;

export const renderIdentificationQuestion: Renderer = (question, globalIndex, localIndex = 0) => html`
  ${howToAnswer(HOW, question, globalIndex, localIndex)}
  ${headerRow(globalIndex, `Q${globalIndex + 1}`, question.question)}
  ${textBox({ globalIndex, placeholder: 'TYPE YOUR ANSWER IN UPPERCASE', capitals: true })}
  ${setAnswerBar(globalIndex)}
`;
