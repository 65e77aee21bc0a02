/*
 * Builds the identification card from shortAnswer, so only the instructions are its own.
 */
import { html } from 'lit-html';
import { SET_ANSWER, shortAnswer } from './parts';

const HOW = html`Type your answer in UPPERCASE letters in the text box provided, then click ${SET_ANSWER} to lock
in your answer and unlock the next question.`;

export const renderIdentificationQuestion = shortAnswer(HOW);
