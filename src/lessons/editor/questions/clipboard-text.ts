import { raised, subscript } from '../../../domain/html-tags';
import { KEY_SIGN } from '../../../domain/question-format/printed-tests/choices';

const ATTRIBUTE = 'data-style';
const RAISED = `sup, [${ATTRIBUTE}*="vertical-align:super"]`;
const LOWERED = `sub, [${ATTRIBUTE}*="vertical-align:sub"]`;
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

/** "Give the meaning of the underlined word." */
const ASKS_FOR_UNDERLINED = /underlined|salungguhit/i;
const CHOICE = /^\s*\(?[a-h][.)]/i;

const quoted = (text: string, before: string): string => {
  if (CHOICE.test(before) || !/\p{L}/u.test(text)) return text;
  return /“[^”]*$/.test(before) ? `‘${text}’` : `“${text}”`;
};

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
 * list: only the HTML beside it tells. Where the two differ otherwise, the plain text stands. `KEY_SIGN` comes before
 * choices that are bold, underlined or in a colour.
 */
export function clipboardText(data: DataTransfer): string {
  const plain = data.getData('text/plain');
  const html = data.getData('text/html');
  /** The question needs its underlined word, but an underlined blank is a blank. */
  const hasUnderlined = ASKS_FOR_UNDERLINED.test(plain);
  const places = [...plain.matchAll(/\S/g)].map(({ index }) => index);
  const signs = plain.replace(/\s/g, '');
  const changes: Change[] = [];
  const items = new Set<Element>();
  let read = 0;
  for (const node of textNodes(html)) {
    const text = node.data.replace(/\s/g, '');
    if (!text) continue;
    const parent = node.parentElement!;
    const small = parent.closest(`${RAISED}, ${LOWERED}`);
    const element = small ?? parent.closest(STANDS_OUT);
    const item = parent.closest('li');
    const isNewItem = item && !items.has(item);
    // "a. a" begins with the letter of its line, which the HTML lacks, as it does the letters of an equation.
    const [mark = ''] = (isNewItem && /^\(?\w{1,3}[.)]+/.exec(signs.slice(read, read + 6))) || [];
    const afterMark = read + mark.length;
    const from = small || signs.startsWith(text, afterMark) ? afterMark : signs.indexOf(text, read);
    if (from < 0 || !signs.startsWith(text, from)) return plain;
    if (isNewItem && from === read) {
      changes.push({ element: item, from, to: from, write: () => markOf(item) });
    }
    if (item) items.add(item);
    read = from + text.length;
    const last = changes.at(-1);
    if (element && last?.element === element) last.to = read;
    else if (element) {
      const isUnderlined = hasUnderlined && parent.closest(UNDERLINED);
      const emphasised = (part: string, before: string) => {
        const keyed = withKeySigns(part, before);
        return keyed === part && isUnderlined ? quoted(part, before) : keyed;
      };
      const write = small?.matches(RAISED) ? raised : small ? subscript : emphasised;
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
