import { raised, subscript } from '../../../domain/html-tags';

const ATTRIBUTE = 'data-style';
const RAISED = `sup, [${ATTRIBUTE}*="vertical-align:super"]`;
const LOWERED = `sub, [${ATTRIBUTE}*="vertical-align:sub"]`;
const SMALL = `${RAISED}, ${LOWERED}`;
const UNDERLINED = `u, [${ATTRIBUTE}*="text-decoration:underline"]`;
const LINE = 'p, li, td, div';

/** The content security policy refuses styles also in a document that nobody sees. */
const withInertStyles = (html: string): string =>
  html
    .replace(/<style[\s\S]*?<\/style>/gi, '')
    .replace(/<[^>]+>/g, tag => tag.replace(/\sstyle\s*=/i, ` ${ATTRIBUTE}=`).replace(/:\s+/g, ':'));

function textNodes(html: string): Text[] {
  const { body } = new DOMParser().parseFromString(withInertStyles(html), 'text/html');
  // Word puts each word that it doesn't know into a tag of its own.
  for (const element of body.querySelectorAll(`${SMALL}, ${UNDERLINED}`)) {
    if (!element.querySelector(`${SMALL}, p, li, div, br`)) element.textContent = String(element.textContent);
  }
  const walker = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  const nodes: Text[] = [];
  while (walker.nextNode()) nodes.push(walker.currentNode as Text);
  return nodes;
}

const withoutBlanks = (text: string) => text.replace(/\s/g, '');

/** The number or letter that a browser draws in front of a list's item. Roman numbers count parts, not questions. */
function drawnMark(item: HTMLLIElement): string {
  const list = item.parentElement;
  if (!(list instanceof HTMLOListElement)) return '';
  const styles = `${list.getAttribute(ATTRIBUTE)};${item.getAttribute(ATTRIBUTE)}`;
  const style = /.*list-style(?:-type)?:([^;]*)/.exec(styles)?.[1] ?? list.type;
  if (/none|roman|disc|^i$/i.test(style)) return '';
  const items = [...list.children].filter(child => child instanceof HTMLLIElement);
  const number = items
    .slice(0, items.indexOf(item) + 1)
    .reduce((last, { value }) => value || last + 1, list.start - 1);
  const letter = String.fromCharCode(number + (/upper|A/.test(style) ? 64 : 96));
  const mark = /alpha|latin|^a$/i.test(style) ? letter : number;
  // Where its author has typed it too, one is enough.
  return new RegExp(`^\\s*${mark}[.)](?!\\d)`).test(item.textContent) ? '' : `${mark}. `;
}

/** Neither a blank to fill nor a choice that is underlined with its letter */
const WORD = /^(?!\(?[a-e][.)]).*[\p{L}\d]/iu;
const [OPEN, CLOSE] = '\ue000\ue001';
const MARK = String.raw`(?<!\S)\(?(?:[a-e]|\d+)[.)]+`;
const BEFORE_WHOLE = String.raw`(?:^|\t| {2}|["“:]|${MARK})[ \t]*`;
const BEHIND_WHOLE = String.raw`[.,;*✅✔✓☑\ufe0f \t]*(?:$|\t| {2}|["”]|${MARK})`;
/** A line or a choice that is underlined whole is a heading or an answer. What is in quotation marks has them already. */
const WHOLE = new RegExp(`(?<=${BEFORE_WHOLE})${OPEN}([^${CLOSE}]*)${CLOSE}(?=${BEHIND_WHOLE})`, 'gim');

/** Puts “…” around underlined words. Within one, a program may have ended its underline and begun another. */
const quoteUnderlined = (text: string): string =>
  text
    .replaceAll(CLOSE + OPEN, '')
    .replace(WHOLE, '$1')
    .replaceAll(OPEN, '“')
    .replaceAll(CLOSE, '”');

/** What an underline has to be under to be seen as a line to write on */
const WIDE = /\t|[^\S\n]{3}/;
/**
 * A blank stands behind a text or, first in a list's item, behind the number that a program has written. In front of a
 * question's number, the line is room for the answer.
 */
const [BEHIND_TEXT, BEHIND_NUMBER] = ['^', String.raw`(?<=\S)`].map(
  place => new RegExp(String.raw`${place}[^\S\n]*(?:${WIDE.source})[^\S\n]*`),
);
const BLANK = '\ue002';

const writeBlanks = (text: string): string =>
  text
    .replace(/(?<!\()\ue002/g, ' $&')
    .replace(/\ue002(?![.,;:!?)\n]|$)/g, '$& ')
    .replaceAll(BLANK, '_____');

/**
 * The plain text with what only the HTML beside it tells: exponents (10³ is 103 in it), blanks to fill that are underlined
 * spaces or tabs and, where wanted, underlined words and the numbers of lists. Where the two differ otherwise, the plain text
 * stands.
 */
export function clipboardText(
  plain: string,
  html: string,
  { withUnderlined = false, withNumbers = false } = {},
): string {
  // The two have different blanks and line breaks, so they are compared without any.
  const signs = withoutBlanks(plain);
  const places = [...plain.matchAll(/\S/g)].map(({ index }) => index);
  let foundUpTo = 0;
  let copiedUpTo = 0;
  let listItem: Element | null = null;
  let result = '';
  let lastElement: Element | undefined;
  let blank: RegExp | undefined;
  const copyUpTo = (end: number) => {
    const between = plain.slice(copiedUpTo, end);
    result += blank ? between.replace(blank, BLANK) : between;
    blank = undefined;
  };
  for (const node of textNodes(html)) {
    const text = withoutBlanks(node.data);
    const element = node.parentElement!;
    const isUnderlined = element.closest(UNDERLINED) !== null;
    if (!text) {
      const isBehindText = element.closest(LINE) === lastElement?.closest(LINE);
      if (isUnderlined && WIDE.test(node.data)) blank ??= isBehindText ? BEHIND_TEXT : BEHIND_NUMBER;
      continue;
    }
    const isSmall = element.matches(SMALL);
    const item = element.closest('li');
    const isNewItem = item && item !== listItem;
    listItem = item;
    const lacksMark = isNewItem && signs.startsWith(withoutBlanks(item.textContent), foundUpTo);
    // Programs other than browsers write the mark, so the first a of "a. a²" is none of the item's own.
    const [writtenMark = ''] =
      (isNewItem && !lacksMark && /^\(?\w{1,3}[.)]+/.exec(signs.slice(foundUpTo, foundUpTo + 6))) || [];
    const next = foundUpTo + writtenMark.length;
    const start = isSmall || signs.startsWith(text, next) ? next : signs.indexOf(text, foundUpTo);
    if (start < 0 || !signs.startsWith(text, start)) return plain;
    foundUpTo = start + text.length;
    const end = places[foundUpTo - 1] + 1;
    let written = plain.slice(places[start], end);
    if (isSmall) written = (element.matches(RAISED) ? raised : subscript)(written);
    if (withUnderlined && WORD.test(text) && isUnderlined) written = OPEN + written + CLOSE;
    // "Column A" and "Column B" can be underlined with the tab between them.
    if (isUnderlined && lastElement?.closest(UNDERLINED)) blank = undefined;
    lastElement = element;
    copyUpTo(places[start]);
    result += (withNumbers && lacksMark ? drawnMark(item) : '') + written;
    copiedUpTo = end;
  }
  copyUpTo(plain.length);
  return writeBlanks(quoteUnderlined(result));
}
