/*
 * Maps each question type to the function that draws its card, so callers need only the type and
 * the shared Renderer signature.
 */
import type { QuestionType } from '../../domain/question';
import { renderEnumerationQuestion } from './enumeration';
import { renderEnumerationItemQuestion } from './enumeration-item';
import { renderEssayQuestion } from './essay';
import { renderFillBlanksQuestion } from './fill-blanks';
import { renderIdentificationQuestion } from './identification';
import { renderMatchingQuestion } from './matching';
import { renderMatchingItemQuestion } from './matching-item';
import { renderMultipleChoiceQuestion } from './multiple-choice';
import type { Renderer } from './parts';
import { renderTrueFalseQuestion } from './true-false';

/**
 * As a Record over QuestionType, the table fails to compile when a type is added without a
 * renderer.
 */
const RENDERERS: Record<QuestionType, Renderer> = {
  'multiple-choice': renderMultipleChoiceQuestion,
  'true-false': renderTrueFalseQuestion,
  matching: renderMatchingQuestion,
  'matching-item': renderMatchingItemQuestion,
  identification: renderIdentificationQuestion,
  'fill-blanks': renderFillBlanksQuestion,
  enumeration: renderEnumerationQuestion,
  'enumeration-item': renderEnumerationItemQuestion,
  essay: renderEssayQuestion,
};

/**
 * Types are not checked at run time, so a question whose stored type has no entry is drawn as
 * multiple choice instead of failing on an undefined function.
 */
export const rendererOf = (type: QuestionType): Renderer => RENDERERS[type] ?? renderMultipleChoiceQuestion;
