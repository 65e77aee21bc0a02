/*
 * Draws a question with one radio button for each option, between the instructions and the
 * set-answer bar.
 */
import { html } from 'lit-html';
import { choices, headerRow, howToAnswer, type Renderer, SET_ANSWER, setAnswerBar } from './parts';

const HOW = html`Select ONE answer by clicking your choice (A, B, C, or D), then click ${SET_ANSWER} to lock in
your answer and unlock the next question. You can use a Lifeline Credit to change your answer later if needed.`;

/**
 * Without options, choices draws nothing, but the header and bar still appear. The second option
 * is checked when the stored answer is "1".
 */
export const renderMultipleChoiceQuestion: Renderer = (question, globalIndex, localIndex = 0) => html`
  ${howToAnswer(HOW, question, globalIndex, localIndex)}
  ${headerRow(globalIndex, `Q${globalIndex + 1}`, question.question)}
  ${choices(globalIndex, question.options ?? [])} ${setAnswerBar(globalIndex)}
`;
