/*
 * Turns the raw text of five question types into plain objects for display, reading it line by
 * line and keeping nothing between calls. Identification, blanks and essays look one line below
 * the question, so an empty line there brings the default. Enumerations instead collect lines
 * until the next question, and matching sorts lines by the last heading above them.
 */
import { listedAnswers } from './enumeration';

/**
 * How the lesson editor shows question text before it is saved. More is shown here than the parsers accept:
 * a teacher who has only just begun sees the question already.
 */

export interface AnsweredPreview {
  question: string;
  answer: string;
}

export interface EnumerationPreview {
  question: string;
  answers: string[];
  boxes: number;
}

export interface EssayPreview {
  question: string;
  points: number;
}

export interface MatchingPreview {
  left: string[];
  right: string[];
  /** the letters by number, as text */
  answers: Record<string, string>;
}

const linesOf = (text: string) => text.trim().split(/\r?\n/);
const without = (keyword: RegExp, line: string) => line.replace(keyword, '').trim();

/** Each question with the line below it. */
function answered(text: string, keyword: string, missing: string): AnsweredPreview[] {
  const lines = linesOf(text);
  return lines.flatMap((line, index) => {
    if (!line.trim().startsWith(keyword)) return [];
    const below = lines[index + 1] ?? '';
    // "ANSWER:" counts anywhere in the line but is cut off only at its start, so "NOTE: ANSWER:
    // 1896" stays whole.
    const answer = below.includes('ANSWER:') ? without(/^ANSWER:\s*/i, below) : missing;
    return [{ question: without(new RegExp(`^${keyword}\\s*`, 'i'), line), answer }];
  });
}

export const previewIdentificationText = (text: string): AnsweredPreview[] =>
  answered(text, 'ID:', 'ANSWER').map(item => ({ ...item, answer: item.answer.toUpperCase() }));

export const previewFillBlanksText = (text: string): AnsweredPreview[] => answered(text, 'FILL:', 'answer');

/** A number beyond this is a year or a quantity: as a count of boxes it would freeze the page. */
const MOST_BOXES = 1000;

export function previewEnumerationText(text: string): EnumerationPreview[] {
  const items: { question: string; lines: string[] }[] = [];
  for (const line of linesOf(text)) {
    if (line.trim().startsWith('ENUM:')) items.push({ question: without(/^ENUM:\s*/i, line), lines: [] });
    else if (line.trim()) items.at(-1)?.lines.push(line.trim());
  }
  return items.map(({ question, lines }) => {
    // Without a header this is -1, so the slice below starts at 0 and takes all lines, of which
    // those with a dash count. Under a header, undashed lines count too, except notes.
    const header = lines.findIndex(line => /^ANSWERS?:/i.test(line));
    const isAnswer = (line: string) => (header < 0 ? line.startsWith('-') : !line.startsWith('NOTE:'));
    const answers = listedAnswers(lines.slice(header + 1).filter(isAnswer));
    const asked = /\d+/.exec(question)?.[0];
    // Compared with undefined because "Name 0 seasons" must give 0 boxes. With "Heroes of 1896"
    // the listed answers decide, or 3 boxes if there are none.
    const counted = asked !== undefined && Number(asked) < MOST_BOXES;
    return { question, answers, boxes: counted ? Number(asked) : answers.length || 3 };
  });
}

export function previewEssayText(text: string): EssayPreview[] {
  const lines = linesOf(text);
  return lines.flatMap((line, index) => {
    if (!/^ESSAY:/i.test(line.trim())) return [];
    const points = /^POINTS:\s*(\d+)/i.exec(lines[index + 1] ?? '')?.[1];
    return [{ question: without(/^ESSAY:\s*/i, line), points: Number(points ?? 10) }];
  });
}

export function previewMatchingText(text: string): MatchingPreview {
  const preview: MatchingPreview = { left: [], right: [], answers: {} };
  // Lines before the first heading match no branch and are dropped.
  let section = '';
  for (const line of linesOf(text).map(line => line.trim())) {
    const heading = /^(LEFT|RIGHT|ANSWERS):/.exec(line)?.[1];
    if (heading) section = heading;
    else if (section === 'LEFT' && /^\d+\./.test(line)) preview.left.push(line);
    else if (section === 'RIGHT' && /^[A-Z]\./.test(line)) preview.right.push(line);
    else if (section === 'ANSWERS') {
      // "26-a" is stored as "A" under "26". A number given twice keeps its last letter, and a
      // half-typed pair adds nothing.
      const [, number, letter] = /^(\d+)[-–—]([A-Z])$/i.exec(line) ?? [];
      if (number) preview.answers[number] = letter.toUpperCase();
    }
  }
  return preview;
}
