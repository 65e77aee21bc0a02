import type { SchoolClass } from './school-class';

/** A row of a class list that came from a spreadsheet, with its number there. */
export interface ListRow {
  number: number;
  cells: string[];
  /** by column: the text of a merged cell that reaches down into this row */
  mergedFromAbove?: string[];
  /** by column: how many columns its merged cell covers */
  spans?: number[];
}

/** A text above learners, in place of a class that we can read. */
export interface Title {
  row: number;
  text: string;
  /** what the question about it proposes */
  section: string;
}

export interface ListedStudent extends SchoolClass {
  row: number;
  lrn: string;
  name: string;
  email: string;
  /** as School Form 1 marks who has left the class */
  hasLeft?: boolean;
  /** stands above a learner whose class only the teacher knows */
  title?: Title;
}
