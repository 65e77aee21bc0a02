/*
 * Draws an enumeration as a single text area for the whole list, between the instructions with
 * their heading and the bar that sets the answer. The instructions and placeholder are the same
 * for every question, so they are built once.
 */
import { html } from 'lit-html';
import { headerRow, howToAnswer, type Renderer, SET_ANSWER, setAnswerBar, textArea } from './parts';

const HOW = html`List all required items in UPPERCASE letters (one per line or comma-separated), then click
${SET_ANSWER} to lock in your answer.`;
const PLACEHOLDER = 'WRITE YOUR ANSWERS IN UPPERCASE (one per line or separated by commas)';

/** The grouped form of older lessons: one list for the whole question. */
export const renderEnumerationQuestion: Renderer = (question, globalIndex, localIndex = 0) => html`
  ${howToAnswer(HOW, question, globalIndex, localIndex)}
  ${headerRow(globalIndex, `Q${globalIndex + 1}`, question.question)}
  ${textArea(globalIndex, 6, PLACEHOLDER, true)} ${setAnswerBar(globalIndex)}
`;
