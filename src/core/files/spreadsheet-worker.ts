import { type CellObject, CFB, read, utils, write } from '@e965/xlsx';
import type { ListRow } from '../../domain/people/class-list/list-types';

/** Reads and writes spreadsheets in a worker, so that the page responds however large they are. */

export type Cell = string | number | CellObject;

export interface Sheet {
  name: string;
  /** in characters */
  widths: number[];
  rows: Cell[][];
}

export interface ReadSheet {
  name: string;
  rows: ListRow[];
  /** the names of the workbook's other visible sheets that hold anything */
  others: string[];
}

export type Job = { sheets: Sheet[] } | { file: ArrayBuffer };
export type Outcome = { done: ArrayBuffer | ReadSheet } | { error: string };

/** Numbers stand on the right of their cell: this leaves some room before the text in the next one. */
const ROOM = '_)_)';

function toCell(value: Cell): Cell | null {
  if (value === '') return null;
  // An LRN stays text also when somebody edits its cell; programs would make 1.2E+11 of it.
  if (typeof value === 'string') return /^\d+$/.test(value) ? { t: 's', v: value, z: '@' } : value;
  if (typeof value === 'number') return { t: 'n', v: value, z: `General${ROOM}` };
  return value.t === 'n' && value.z ? { ...value, z: value.z + ROOM } : value;
}

const FIT = '<sheetPr><pageSetUpPr fitToPage="1"/></sheetPr>';
const PAGE = '<pageSetup paperSize="9" orientation="landscape" fitToHeight="0"/>';

/**
 * Programs print a sheet that is wider than the paper in strips, the scores apart from their names. These fit an
 * A4 page's width. The library can't write that.
 */
function fitToPage(book: ArrayBuffer): ArrayBuffer {
  const parts = CFB.read(new Uint8Array(book), { type: 'array' });
  for (const part of parts.FileIndex) {
    if (!/^sheet\d+\.xml$/.test(part.name)) continue;
    const xml = new TextDecoder()
      .decode(Uint8Array.from(part.content))
      .replace('<dimension', `${FIT}<dimension`)
      .replace(/(?=<ignoredErrors>|<\/worksheet>)/, PAGE);
    part.content = new TextEncoder().encode(xml);
    part.size = part.content.length;
  }
  return new Uint8Array(CFB.write(parts, { type: 'array', fileType: 'zip', compression: true })).buffer;
}

function writeBook(sheets: Sheet[]): ArrayBuffer {
  const book = utils.book_new();
  for (const { name, widths, rows } of sheets) {
    const sheet = utils.aoa_to_sheet(rows.map(row => row.map(toCell)));
    sheet['!cols'] = widths.map(wch => ({ wch }));
    utils.book_append_sheet(book, sheet, name);
  }
  return fitToPage(write(book, { type: 'array', bookSST: true }));
}

const MARKS = { acute: '\u0301', grave: '\u0300', tilde: '\u0303', circ: '\u0302', uml: '\u0308' };

/** Many school systems offer web pages as "Excel" files; the library leaves the ñ in them as &ntilde; */
const withLetters = (text: string) =>
  text.replace(/&([a-z])(acute|grave|tilde|circ|uml);/gi, (_entity, letter, mark: keyof typeof MARKS) =>
    (letter + MARKS[mark]).normalize(),
  );

const DOS_LETTERS = 'ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜø£Ø×ƒáíóúñÑªº';

/** Spreadsheet programs also offer CSV files as DOS and the first Macs wrote them: there, Peña is Pe¤a or Pe–a. */
function withoutMark(bytes: Uint8Array): string {
  const text = new TextDecoder('windows-1252').decode(bytes);
  if (/\p{L}[¤¥]/u.test(text)) {
    return Array.from(bytes, byte => DOS_LETTERS[byte - 0x80] ?? String.fromCharCode(byte)).join('');
  }
  const isFromMac = /\p{Ll}[–—‡]\p{Ll}|\p{Lu}„\p{Lu}/u.test(text);
  return isFromMac ? new TextDecoder('macintosh').decode(bytes) : text;
}

/** A text file as UTF-8 with its mark, which the library reads right; CSV files come in whatever the program had. */
function inUtf8(file: ArrayBuffer): Uint8Array {
  const bytes = new Uint8Array(file);
  const isUtf16 = bytes[0] === 0xff && bytes[1] === 0xfe;
  if (!isUtf16 && bytes.subarray(0, 512).includes(0)) return bytes;
  let text: string;
  try {
    text = new TextDecoder(isUtf16 ? 'utf-16le' : 'utf-8', { fatal: true }).decode(bytes);
  } catch {
    text = withoutMark(bytes);
  }
  return new TextEncoder().encode(`\ufeff${text.trimStart().startsWith('<') ? withLetters(text) : text}`);
}

/** What a person sees in the cell, but numbers whole: a long LRN may be shown as 1.2E+11. */
function textOf({ t, v, w }: CellObject): string {
  if (t === 'e' || v === undefined) return '';
  const isShortened = t === 'n' && (!w || (/^[\d.,\s]+(E\+\d+)?$/i.test(w) && !/^\d+$/.test(w)));
  const text = String(t === 'n' && !isShortened ? w : v);
  // Some programs protect the digits of a CSV file by a formula.
  return text.replace(/^="(.*)"$/, '$1').trim();
}

/** The filled rows of the first sheet that a person sees and that holds any. */
function readRows(file: ArrayBuffer): ReadSheet {
  const book = read(inUtf8(file), { type: 'array', dense: true, raw: true });
  const isFilled = (name: string) => book.Sheets[name]['!data']?.some(row => row?.some(cell => cell?.v));
  const isShown = (name: string, index: number) => !book.Workbook?.Sheets?.[index]?.Hidden && isFilled(name);
  const [first = book.SheetNames[0], ...others] = book.SheetNames.filter(isShown);
  const sheet = book.Sheets[first];
  const rows = new Map<number, ListRow>();
  sheet['!data']?.forEach((row, index) => {
    const cells = Array.from(row ?? [], cell => (cell ? textOf(cell) : ''));
    if (cells.some(Boolean)) rows.set(index, { number: index + 1, cells });
  });
  for (const { s: start, e: end } of sheet['!merges'] ?? []) {
    const top = rows.get(start.r);
    if (top && end.c > start.c) {
      top.spans ??= [];
      top.spans[start.c] = end.c - start.c + 1;
    }
    for (let index = start.r + 1; index <= end.r; index++) {
      const row = rows.get(index);
      if (!row) continue;
      row.mergedFromAbove ??= [];
      row.mergedFromAbove[start.c] = top?.cells[start.c] ?? '';
    }
  }
  return { name: first, rows: [...rows.values()], others };
}

addEventListener('message', ({ data }: MessageEvent<Job>) => {
  try {
    const done = 'file' in data ? readRows(data.file) : writeBook(data.sheets);
    postMessage({ done } satisfies Outcome);
  } catch (error) {
    postMessage({ error: (error as Error).message } satisfies Outcome);
  }
});
