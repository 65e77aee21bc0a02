/*
 * Maps a question's type to the function that draws it; the Record type makes the compiler demand
 * an entry for every QuestionType.
 */
import type { QuestionType } from '../../../domain/question-format/question';
import * as renderers from '.';
import type { Renderer } from './parts';

const RENDERERS: Record<QuestionType, Renderer> = {
  'multiple-choice': renderers.renderMultipleChoiceQuestion,
  'true-false': renderers.renderTrueFalseQuestion,
  matching: renderers.renderMatchingQuestion,
  'matching-item': renderers.renderMatchingItemQuestion,
  identification: renderers.renderIdentificationQuestion,
  'fill-blanks': renderers.renderFillBlanksQuestion,
  enumeration: renderers.renderEnumerationQuestion,
  'enumeration-item': renderers.renderEnumerationItemQuestion,
  essay: renderers.renderEssayQuestion,
};

/**
 * Types are not checked at run time, so a value without an entry is drawn as multiple choice.
 */
export const rendererOf = (type: QuestionType): Renderer =>
  RENDERERS[type] ?? renderers.renderMultipleChoiceQuestion;
