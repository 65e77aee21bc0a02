/** The lines that are not blank, trimmed. */
export const nonBlankLines = (text: string): string[] =>
  text
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean);

/**
 * Text as a search compares it. Few keyboards have the ñ of Peña, only Word and phones the ’ of Newton’s and the dash of
 * "Week 1 – Planets", and nobody types the comma of "Dela Cruz, Juan", or sees that two blanks follow it.
 */
export const searchText = (text: unknown): string =>
  String(text ?? '')
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[‘’]/g, "'")
    .replace(/[‐-―]/g, '-')
    .replace(/[,\s]+/g, ' ')
    .toLowerCase();

/**
 * Whether a search finds a person's name, both as `searchText` gives them. Lists have "Dela Cruz, Juan", and people
 * type "Juan Dela Cruz": words count in any order, where each begins one of the text's.
 */
export const isFound = (text: string, term: string): boolean =>
  text.includes(term) || term.split(' ').every(word => ` ${text}`.includes(` ${word}`));

export const shorten = (text: string, length: number): string =>
  text.length > length ? `${text.slice(0, length)}...` : text;

/** Text as a part of a file's name that every system accepts. An emoji becomes two underscores. */
export const fileNamePart = (text: string): string => text.replace(/[^A-Za-z0-9]/g, '_');

/** Text as a file's name. Browsers replace the same characters without telling the page. */
export const fileName = (text: string): string =>
  text.replace(/[\\/:*?"<>|~\p{Cc}]/gu, '_').replace(/^[\s.]+|[\s.]+$/g, '');

/** Control characters, U+FFFE, U+FFFF and lone surrogates. Text pasted from a PDF or from Word often has some. */
const NOT_XML = /[^\t\n\x20-\u{D7FF}\u{E000}-\u{FFFD}\u{10000}-\u{10FFFF}]/gu;

/** Text for a Word or PowerPoint file: one character that XML forbids makes them refuse all of it. */
export const xmlSafe = (text: string, replacement = ''): string =>
  text.replace(/\r\n?/g, '\n').replace(NOT_XML, replacement);
