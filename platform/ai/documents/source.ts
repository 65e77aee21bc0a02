import { itemsOf, recordOf } from '../../../src/domain/documents/values';
import { text } from '../../body';

/** A text without its closing punctuation, to stand inside a sentence. */
export const phrase = (value: unknown): string =>
  text(value)
    .slice(0, 600)
    .replace(/\s+/g, ' ')
    .replace(/[.!?:; ]+$/, '');

/** The first words of a text, for places where a whole competency would not fit. */
export function shortName(value: string): string {
  const words = phrase(value).split(' ');
  return words.length > 10 ? `${words.slice(0, 10).join(' ')}…` : words.join(' ');
}

/** What the pages put between the pages and files of an extracted text. */
const MARKERS = /^(\[Page \d+\]|Page \d+:|=== File: .* ===|\[\.\.\. .* \.\.\.\])$/gm;

/** The head of a lesson plan says who teaches whom, which is nothing to learn. */
export const isForTheOffice = (line: string) =>
  /^(school|teacher|grade|section|quarter|week|date|time|paaralan|guro|baitang|markahan|linggo|petsa|oras)\b[^:]{0,20}:/i.test(
    line,
  );

/** The sentences of an extracted text that can stand alone. */
export const sentencesOf = (content: unknown): string[] =>
  text(content)
    .slice(0, 20_000)
    .replace(MARKERS, '')
    .split(/\n+/)
    .filter(line => !isForTheOffice(line.trim()) && line !== line.toUpperCase())
    .flatMap(line => line.split(/(?<=[.!?])\s+/))
    .map(phrase)
    .filter(sentence => sentence.length <= 240 && sentence.split(' ').length >= 4)
    .map(sentence => `${sentence}.`);

export const filesOf = (value: unknown): { name: string; sentences: string[] }[] =>
  itemsOf(value)
    .map(recordOf)
    .map(({ name, content }) => ({ name: text(name), sentences: sentencesOf(content) }));

const FILLERS = /^(about|their|these|those|which|through|between|using|different|\w+ly)$/;

/** The longest words of some texts, which tend to be their terms. */
export function keyWords(texts: string[], count: number): string[] {
  const words = new Set(
    texts
      .join(' ')
      .toLowerCase()
      .match(/\p{L}{5,24}/gu),
  );
  return [...words]
    .filter(word => !FILLERS.test(word))
    .sort((a, b) => b.length - a.length)
    .slice(0, count);
}
