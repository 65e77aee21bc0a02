import { raised, subscript } from '../../../domain/html-tags';

const ATTRIBUTE = 'data-style';
const RAISED = `sup, [${ATTRIBUTE}*="vertical-align:super"]`;
const LOWERED = `sub, [${ATTRIBUTE}*="vertical-align:sub"]`;
const SMALL = `${RAISED}, ${LOWERED}`;

/** The content security policy refuses styles also in a document that nobody sees. */
const withoutStyles = (html: string): string =>
  html
    .replace(/<style[\s\S]*?<\/style>/gi, '')
    .replace(/<[^>]+>/g, tag => tag.replace(/\sstyle\s*=/i, ` ${ATTRIBUTE}=`).replace(/:\s+/g, ':'));

function textNodes(html: string): Text[] {
  const { body } = new DOMParser().parseFromString(withoutStyles(html), 'text/html');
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
  const places = [...plain.matchAll(/\S/g)].map(({ index }) => index);
  const signs = plain.replace(/\s/g, '');
  let item: Element | null = null;
  let result = '';
  let read = 0;
  let copied = 0;
  for (const node of textNodes(html)) {
    const text = node.data.replace(/\s/g, '');
    if (!text) continue;
    const element = node.parentElement!;
    const isSmall = element.matches(SMALL);
    // The HTML lacks the numbers and letters of a list, so the first a of "a. a²" is none of its own.
    const isNewItem = item !== element.closest('li');
    item = element.closest('li');
    const [mark = ''] = (isNewItem && /^\(?\w{1,3}[.)]+/.exec(signs.slice(read, read + 6))) || [];
    const next = read + mark.length;
    const from = isSmall || signs.startsWith(text, next) ? next : signs.indexOf(text, read);
    if (from < 0 || !signs.startsWith(text, from)) return plain;
    read = from + text.length;
    if (!isSmall) continue;
    const end = places[read - 1] + 1;
    const write = element.matches(RAISED) ? raised : subscript;
    result += plain.slice(copied, places[from]) + write(plain.slice(places[from], end));
    copied = end;
  }
  return result + plain.slice(copied);
}
