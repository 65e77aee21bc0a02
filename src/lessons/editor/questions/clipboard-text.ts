import { raised, subscript } from '../../../domain/html-tags';
import { KEY_SIGN } from '../../../domain/question-format/printed-tests/choices';

const ATTRIBUTE = 'data-style';
const RAISED = `sup, [${ATTRIBUTE}*="vertical-align:super"]`;
const LOWERED = `sub, [${ATTRIBUTE}*="vertical-align:sub"]`;
const SMALL = `${RAISED}, ${LOWERED}`;
const UNDERLINED = `u, [${ATTRIBUTE}*="underline"]:not(a)`;
const withStyles = (...styles: string[]) => styles.map(style => `[${ATTRIBUTE}*="${style}" i]`).join();
/** Google Docs puts all that is copied into a `b` of normal weight. */
const BOLD = `strong, b:not(${withStyles('weight:normal')}), ${withStyles('weight:bold', 'weight:700')}`;
const COLOURED = `color:red color:#ff0000 color:#c00000 color:#ee0000 highlight background:#ffff00 background-color:#ffff00`;
const STANDS_OUT = `${UNDERLINED}, ${BOLD}, [color="#ff0000"], ${withStyles(...COLOURED.split(' '))}`;

/** What a question can call a word that it asks for, and how that word was written */
const ASKED_FOR: [RegExp, string][] = [
  [/underlined|salungguhit/i, UNDERLINED],
  [/bold/i, BOLD],
  [/itali/i, `em, i, ${withStyles('style:italic')}`],
];

/** In a choice or a blank, an underline says something else, and headings and whole questions are often bold. */
function quoted(text: string, before: string, after: string): string {
  const isWithin = /\p{L}/u.test(before.replace(/^\W*\w{1,3}[.)]/, ''));
  const isHeading = !isWithin && (!/\p{L}/u.test(after) || /^\s*\w{1,4}[.)]\s|[.:]\s*$/.test(text));
  if (isHeading || /^\s*\(?[a-h][.)]/i.test(before) || !/\p{L}/u.test(text)) return text;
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

function textNodes(html: string, asked: string): Text[] {
  const { body } = new DOMParser().parseFromString(withoutStyles(html), 'text/html');
  // Word puts each word that it doesn't know into a tag of its own.
  for (const element of body.querySelectorAll(`${SMALL}, ${asked}`)) {
    if (!element.querySelector(`${SMALL}, p, li, div, br`)) element.textContent = String(element.textContent);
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
  // Google Docs puts the list of a question's choices beside the question.
  const items = [...list.children].filter(child => child.matches('li'));
  const number = item.value || list.start + items.indexOf(item);
  const style = [list.type, item.getAttribute(ATTRIBUTE), list.getAttribute(ATTRIBUTE)].join(' ');
  return `${/^a\b|alpha|latin/i.test(style) ? String.fromCharCode(96 + number) : number}. `;
}

/**
 * What was copied, as a text area takes it. Plain text makes 103 of 10³, and can lack the numbers of a list: only the HTML
 * beside it tells. Where they differ otherwise, the plain text stands. `KEY_SIGN` comes before choices that stand out.
 */
export function clipboardText(data: DataTransfer): string {
  const plain = data.getData('text/plain');
  const asked = ASKED_FOR.flatMap(([word, marks]) => (word.test(plain) ? marks : [])).join() || 'none';

  /** `before` and `after` are what stands beside the text on its line. */
  function written(element: Element, text: string, before: string, after: string): string {
    if (element.closest(RAISED)) return raised(text);
    if (element.closest(LOWERED)) return subscript(text);
    const withKey = element.closest(STANDS_OUT) ? withKeySigns(text, before) : text;
    return withKey === text && element.closest(asked) ? quoted(text, before, after) : withKey;
  }

  const places = [...plain.matchAll(/\S/g)].map(({ index }) => index);
  const signs = plain.replace(/\s/g, '');
  const items = new Set<Element | null>([null]);
  let result = '';
  let read = 0;
  let copied = 0;
  for (const node of textNodes(data.getData('text/html'), asked)) {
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
    const drawn = isNewItem && from === read ? markOf(item!) : '';
    const before = plain.slice(plain.lastIndexOf('\n', start) + 1, start) + drawn;
    const [after] = plain.slice(end).split('\n', 1);
    result += plain.slice(copied, start) + drawn + written(element, plain.slice(start, end), before, after);
    read = from + text.length;
    copied = end;
  }
  return result + plain.slice(copied);
}
