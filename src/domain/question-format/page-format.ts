import type { Question } from './question';
import type { Reading } from './reading';

/** A rule told to the teacher beside the text area. */
export interface FormatRule {
  caption?: string;
  text: string;
}

/** All that the lesson editor needs to know about one type of page. */
export interface PageFormat {
  /** stands above the text area */
  heading: string;
  /** the id of the text area on page N is this and "-N" */
  input: string;
  /** the word and colon that open a question */
  keyword: string;
  sample: string;
  placeholder: string;
  rules: FormatRule[];
  read(text: string): Reading;
  /** The text that reads as these questions. */
  write(questions: Question[]): string;
}

export const COPY_THIS = '📝 REQUIRED FORMAT - Copy this example:\n\n';
