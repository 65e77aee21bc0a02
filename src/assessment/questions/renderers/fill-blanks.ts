/*
 * Builds the fill-in-the-blank card by giving shortAnswer its instructions; the one-box layout
 * comes from there.
 */
import { html } from 'lit-html';
import { SET_ANSWER, shortAnswer } from './parts';

const HOW = html`Fill in the blank with the correct word or phrase in UPPERCASE, then click ${SET_ANSWER} to lock
in your answer and unlock the next question.`;

export const renderFillBlanksQuestion = shortAnswer(HOW);
