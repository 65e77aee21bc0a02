import type { Question } from './question';
import type { Reading } from './reading';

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
  /** stand beside the text area */
  rules: { caption?: string; text: string }[];
  read(text: string): Reading;
  /** The text that reads as these questions. */
  write(questions: Question[]): string;
}

export const COPY_THIS = '📝 REQUIRED FORMAT - Copy this example:\n\n';
