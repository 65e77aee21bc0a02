import type { PageType } from '../../domain/question-format/question';
import { QUESTION_TYPES } from '../../domain/question-format/question-types';

/** The builder's page types, in the order of its selector. */
export const PAGE_FORMATS: Record<PageType, { label: string; placeholder: string; hint: string }> = {
  'multiple-choice': {
    label: 'Multiple Choice',
    placeholder:
      'Q: Where do you put your clips in order?\nA) The media panel\nB) The timeline [correct]\nC) The preview window',
    hint: 'Start each question with Q: and each option with A) B) C) D). Mark the correct option with [correct].',
  },
  'true-false': {
    label: 'True False',
    placeholder: 'Q: Trimming makes a clip shorter.\nA) True [correct]\nB) False',
    hint: 'Use the same Q: / A) B) format. Options will be shown as True/False to students.',
  },
  identification: {
    label: 'Identification',
    placeholder:
      'ID: The speed of a piece of music\nANSWER: Tempo\n\nID: The smallest square of a digital picture\nANSWER: Pixel',
    hint: 'Start each item with ID: and the answer with ANSWER: on the next line.',
  },
  'fill-blanks': {
    label: 'Fill Blanks',
    placeholder:
      'FILL: To cut one clip into two, you _____ it.\nANSWER: split\n\nFILL: Each photo of an animation is one _____.\nANSWER: frame',
    hint: 'Start with FILL: and include _____ for the blank. Put ANSWER: on the next line.',
  },
  matching: {
    label: 'Matching',
    placeholder: QUESTION_TYPES.matching.sample,
    hint: 'Start with MATCH: then LEFT: (numbered lines), RIGHT: (lettered lines) and ANSWERS: (lines such as 1-B). One matching question a page; each pair is worth 1 point.',
  },
  enumeration: {
    label: 'Enumeration',
    placeholder: 'ENUM: Name 3 kinds of camera shots\nANSWERS:\n- Wide shot\n- Medium shot\n- Close-up',
    hint: 'Start with ENUM: and say how many answers you want. List the accepted answers below ANSWERS:, one a line. Each answer is worth 1 point.',
  },
  essay: {
    label: 'Essay',
    placeholder: QUESTION_TYPES.essay.sample,
    hint: 'Start each essay with ESSAY: followed by the prompt, and put POINTS: 1 on the next line. In the laboratory an essay is worth 1 point, and any text earns it.',
  },
};
