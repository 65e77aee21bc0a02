import { raised, subscript } from '../../../domain/html-tags';
import { KEY_SIGN } from '../../../domain/question-format/printed-tests/choices';

const ATTRIBUTE = 'data-style';
const RAISED = `sup, [${ATTRIBUTE}*="vertical-align:super"]`;
const LOWERED = `sub, [${ATTRIBUTE}*="vertical-align:sub"]`;
const SMALL = `${RAISED}, ${LOWERED}`;
const UNDERLINED = `u, [${ATTRIBUTE}*="underline"]:not(a)`;
const withStyles = (...styles: string[]) => styles.map(style => `[${ATTRIBUTE}*="${style}" i]`).join();
/** Google Docs puts all that is copied into a `b` of normal weight. */
const STANDS_OUT = `${UNDERLINED}, strong, b:not(${withStyles('weight:normal')}), [color="#ff0000"], ${withStyles(
  'weight:bold',
  'weight:700',
  'color:red',
  'color:#ff0000',
  'color:#c00000',
  'color:#ee0000',
  'highlight',
  'background:#ffff00',
  'background-color:#ffff00',
)}`;

/** In a choice or a blank, an underline says something else. */
function quoted(text: string, before: string): string {
  if (/^\s*\(?[a-h][.)]/i.test(before) || !/\p{L}/u.test(text)) return text;
  return /“[^”]*$/.test(before) ? `‘${text}’` : `“${text}”`;
}

/** Where all choices stand out, each gets the sign, and none of them is the key. */
const withKeySigns = (text: string, before: string): string =>
  (/(?:^|\s)\(?[a-h][.)]+\s*$/i.test(before) ? KEY_SIGN : '') +
  text.replace(/(?:^|\s)\(?[a-h][.)]+\s*(?=\S)/gi, `$&${KEY_SIGN}`);

/** The content security policy refuses styles also in a document that nobody sees. */
const withoutStyles = (html: string): string =>
  html
    .replace(/<style[\s\S]*?<\/style>/gi, '')
    .replace(/<[^>]+>/g, tag => tag.replace(/\sstyle\s*=/i, ` ${ATTRIBUTE}=`).replace(/:\s+/g, ':'));

function textNodes(html: string): Text[] {
  const { body } = new DOMParser().parseFromString(withoutStyles(html), 'text/html');
  // Word puts each word that it doesn't know into a tag of its own.
  for (const element of body.querySelectorAll(`${SMALL}, ${UNDERLINED}`)) {
    if (!element.querySelector(SMALL)) element.textContent = String(element.textContent);
  }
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

/**
 * What was copied, as a text area takes it. Plain text makes 103 of 10³, underlines nothing, and can lack the numbers of a
 * list: only the HTML beside it tells. Where the two differ otherwise, the plain text stands. `KEY_SIGN` comes before
 * choices that are bold, underlined or in a colour.
 */
export function clipboardText(data: DataTransfer): string {
  const plain = data.getData('text/plain');
  const asksForUnderlined = /underlined|salungguhit/i.test(plain);

  /** `before` is what stands in front of the text on its line. */
  function written(element: Element, text: string, before: string): string {
    if (element.closest(RAISED)) return raised(text);
    if (element.closest(LOWERED)) return subscript(text);
    const withKey = element.closest(STANDS_OUT) ? withKeySigns(text, before) : text;
    const isQuoted = asksForUnderlined && withKey === text && element.closest(UNDERLINED);
    return isQuoted ? quoted(text, before) : withKey;
  }

  const places = [...plain.matchAll(/\S/g)].map(({ index }) => index);
  const signs = plain.replace(/\s/g, '');
  const items = new Set<Element | null>([null]);
  let result = '';
  let read = 0;
  let copied = 0;
  for (const node of textNodes(data.getData('text/html'))) {
    const text = node.data.replace(/\s/g, '');
    if (!text) continue;
    const element = node.parentElement!;
    const item = element.closest('li');
    const isNewItem = !items.has(item);
    items.add(item);
    // "a. a" begins with the letter of its line, which the HTML lacks, as it does the letters of an equation.
    const [mark = ''] = (isNewItem && /^\(?\w{1,3}[.)]+/.exec(signs.slice(read, read + 6))) || [];
    const afterMark = read + mark.length;
    const isNext = element.closest(SMALL) || signs.startsWith(text, afterMark);
    const from = isNext ? afterMark : signs.indexOf(text, read);
    if (from < 0 || !signs.startsWith(text, from)) return plain;
    const start = places[from];
    const end = places[from + text.length - 1] + 1;
    const before = plain.slice(plain.lastIndexOf('\n', start) + 1, start);
    result += plain.slice(copied, start);
    if (isNewItem && from === read) result += markOf(item!);
    result += written(element, plain.slice(start, end), before);
    read = from + text.length;
    copied = end;
  }
  return result + plain.slice(copied);
}
