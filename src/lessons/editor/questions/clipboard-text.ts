import { raised, subscript } from '../../../domain/html-tags';

const ATTRIBUTE = 'data-style';
const RAISED = `sup, [${ATTRIBUTE}*="vertical-align:super"]`;
const LOWERED = `sub, [${ATTRIBUTE}*="vertical-align:sub"]`;
const UNDERLINED = `u, [${ATTRIBUTE}*="underline"]:not(a)`;

/** "Give the meaning of the underlined word." */
const ASKS_FOR_UNDERLINED = /underlined|salungguhit/i;
const CHOICE = /^\s*\(?[a-h][.)]|\s\(?[a-h][.)]\s*$/i;

/** The question needs its underlined word, but an underlined choice is the key, and an underlined blank a blank. */
const quoted = (text: string, before: string): string =>
  CHOICE.test(before) || !/\p{L}/u.test(text) ? text : `“${text}”`;

/** The content security policy refuses styles also in a document that nobody sees. */
const withoutStyles = (html: string): string =>
  html
    .replace(/<style[\s\S]*?<\/style>/gi, '')
    .replace(/<[^>]+>/g, tag =>
      tag.replace(/\sstyle\s*=/i, ` ${ATTRIBUTE}=`).replace(/vertical-align:\s+/i, 'vertical-align:'),
    );

function textNodes(html: string): Text[] {
  const { body } = new DOMParser().parseFromString(withoutStyles(html), 'text/html');
  const walker = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  const nodes: Text[] = [];
  while (walker.nextNode()) nodes.push(walker.currentNode as Text);
  return nodes;
}

/** What the browser draws in front of a numbered line. */
function markOf(item: HTMLLIElement): string {
  const list = item.parentElement;
  if (!(list instanceof HTMLOListElement)) return '';
  const number = item.value || list.start + [...list.children].indexOf(item);
  const style = [list.type, item.getAttribute(ATTRIBUTE), list.getAttribute(ATTRIBUTE)].join(' ');
  return `${/^a\b|alpha|latin/i.test(style) ? String.fromCharCode(96 + number) : number}. `;
}

/** A part of the plain text, between two of its signs, and what it becomes. */
interface Change {
  element: Element;
  from: number;
  to: number;
  /** `before` is what stands in front of it on its line. */
  write(text: string, before: string): string;
}

/**
 * What was copied, as a text area takes it. Plain text makes 103 of 10³, underlines nothing, and can lack the numbers of a
 * list: only the HTML beside it tells. Where the two differ otherwise, the plain text stands.
 */
export function clipboardText(data: DataTransfer): string {
  const plain = data.getData('text/plain');
  const html = data.getData('text/html');
  const hasUnderlined = ASKS_FOR_UNDERLINED.test(plain);
  if (!hasUnderlined && !/<su[bp]\b|vertical-align:\s*su|<li\b/i.test(html)) return plain;

  const places = [...plain.matchAll(/\S/g)].map(({ index }) => index);
  const signs = plain.replace(/\s/g, '');
  const changes: Change[] = [];
  const items = new Set<Element>();
  let read = 0;
  for (const node of textNodes(html)) {
    const text = node.data.replace(/\s/g, '');
    if (!text) continue;
    const small = node.parentElement!.closest(`${RAISED}, ${LOWERED}`);
    const element = small ?? (hasUnderlined ? node.parentElement!.closest(UNDERLINED) : null);
    // The HTML lacks the letters of an equation, and the numbers that the plain text does have.
    const from = small ? read : signs.indexOf(text, read);
    if (from < 0 || !signs.startsWith(text, from)) return plain;
    const item = node.parentElement!.closest('li');
    if (item && !items.has(item) && from === read) {
      changes.push({ element: item, from, to: from, write: () => markOf(item) });
    }
    if (item) items.add(item);
    read = from + text.length;
    const last = changes.at(-1);
    if (element && last?.element === element) last.to = read;
    else if (element) {
      const write = small?.matches(RAISED) ? raised : small ? subscript : quoted;
      changes.push({ element, from, to: read, write });
    }
  }
  let result = '';
  let copied = 0;
  for (const { from, to, write } of changes) {
    const end = to > from ? places[to - 1] + 1 : places[from];
    const before = plain.slice(plain.lastIndexOf('\n', places[from]) + 1, places[from]);
    result += plain.slice(copied, places[from]) + write(plain.slice(places[from], end), before);
    copied = end;
  }
  return result + plain.slice(copied);
}
