import { raised, subscript } from '../../../domain/html-tags';

const ATTRIBUTE = 'data-style';
const RAISED = `sup, [${ATTRIBUTE}*="vertical-align:super"]`;
const LOWERED = `sub, [${ATTRIBUTE}*="vertical-align:sub"]`;
const SMALL = `${RAISED}, ${LOWERED}`;

/** The content security policy refuses styles also in a document that nobody sees. */
const withInertStyles = (html: string): string =>
  html
    .replace(/<style[\s\S]*?<\/style>/gi, '')
    .replace(/<[^>]+>/g, tag => tag.replace(/\sstyle\s*=/i, ` ${ATTRIBUTE}=`).replace(/:\s+/g, ':'));

function textNodes(html: string): Text[] {
  const { body } = new DOMParser().parseFromString(withInertStyles(html), 'text/html');
  // Word puts each word that it doesn't know into a tag of its own.
  for (const element of body.querySelectorAll(SMALL)) {
    if (!element.querySelector(`${SMALL}, p, li, div, br`)) element.textContent = String(element.textContent);
  }
  const walker = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  const nodes: Text[] = [];
  while (walker.nextNode()) nodes.push(walker.currentNode as Text);
  return nodes;
}

/** Plain text makes 103 of 10³, and only the HTML beside it tells. Where they differ otherwise, the plain text stands. */
export function clipboardText(plain: string, html: string): string {
  // The two have different blanks and line breaks, so they are compared without any.
  const signs = plain.replace(/\s/g, '');
  const places = [...plain.matchAll(/\S/g)].map(({ index }) => index);
  let foundUpTo = 0;
  let copiedUpTo = 0;
  let listItem: Element | null = null;
  let result = '';
  for (const node of textNodes(html)) {
    const text = node.data.replace(/\s/g, '');
    if (!text) continue;
    const element = node.parentElement!;
    const isSmall = element.matches(SMALL);
    // The HTML lacks the numbers and letters of a list, so the first a of "a. a²" is none of its own.
    const isNewItem = listItem !== element.closest('li');
    listItem = element.closest('li');
    const [listMark = ''] =
      (isNewItem && /^\(?\w{1,3}[.)]+/.exec(signs.slice(foundUpTo, foundUpTo + 6))) || [];
    const next = foundUpTo + listMark.length;
    const start = isSmall || signs.startsWith(text, next) ? next : signs.indexOf(text, foundUpTo);
    if (start < 0 || !signs.startsWith(text, start)) return plain;
    foundUpTo = start + text.length;
    if (!isSmall) continue;
    const end = places[foundUpTo - 1] + 1;
    const write = element.matches(RAISED) ? raised : subscript;
    result += plain.slice(copiedUpTo, places[start]) + write(plain.slice(places[start], end));
    copiedUpTo = end;
  }
  return result + plain.slice(copiedUpTo);
}
