/*
 * Draws a true-false question with the same radio buttons as multiple choice, its options supplied
 * by choicesOf.
 */
import { html } from 'lit-html';
import { choicesOf } from '../../../domain/results/grading-rules';
import { choices, headerRow, howToAnswer, type Renderer, SET_ANSWER, setAnswerBar } from './parts';

const HOW = html`Select ONE answer by clicking True or False, then click ${SET_ANSWER} to lock in your answer and
unlock the next question.`;

/**
 * The type is set on a copy, so choicesOf sees 'true-false' whatever the question carries, and the
 * question itself stays unchanged.
 */
export const renderTrueFalseQuestion: Renderer = (question, globalIndex, localIndex = 0) => html`
  ${howToAnswer(HOW, question, globalIndex, localIndex)}
  ${headerRow(globalIndex, `Q${globalIndex + 1}`, question.question)}
  ${choices(globalIndex, choicesOf({ ...question, type: 'true-false' }))}
  ${setAnswerBar(globalIndex)}
`;
