import { raised, subscript } from '../../../domain/html-tags';

const ATTRIBUTE = 'data-style';
const RAISED = `sup, [${ATTRIBUTE}*="vertical-align:super"]`;
const LOWERED = `sub, [${ATTRIBUTE}*="vertical-align:sub"]`;
const SMALL = `${RAISED}, ${LOWERED}`;
const UNDERLINED = `u, [${ATTRIBUTE}*="text-decoration:underline"]`;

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

/**
 * The plain text with what only the HTML beside it tells: exponents (10³ is 103 in it) and, where wanted, underlined words
 * and the numbers of lists. Where the two differ otherwise, the plain text stands.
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
  for (const node of textNodes(html)) {
    const text = withoutBlanks(node.data);
    if (!text) continue;
    const element = node.parentElement!;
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
    if (withUnderlined && WORD.test(text) && element.closest(UNDERLINED)) written = OPEN + written + CLOSE;
    result +=
      plain.slice(copiedUpTo, places[start]) + (withNumbers && lacksMark ? drawnMark(item) : '') + written;
    copiedUpTo = end;
  }
  return quoteUnderlined(result + plain.slice(copiedUpTo));
}
