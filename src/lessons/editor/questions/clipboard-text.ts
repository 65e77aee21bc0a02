import { raised, subscript } from '../../../domain/html-tags';

const ATTRIBUTE = 'data-style';
const RAISED = `sup, [${ATTRIBUTE}*="vertical-align:super"]`;
const LOWERED = `sub, [${ATTRIBUTE}*="vertical-align:sub"]`;

/** The content security policy refuses styles also in a document that nobody sees. */
const withoutStyles = (html: string): string =>
  html.replace(/<[^>]+>/g, tag =>
    tag.replace(/\sstyle\s*=/i, ` ${ATTRIBUTE}=`).replace(/vertical-align:\s+/i, 'vertical-align:'),
  );

function textNodes(html: string): Text[] {
  const { body } = new DOMParser().parseFromString(withoutStyles(html), 'text/html');
  const walker = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  const nodes: Text[] = [];
  while (walker.nextNode()) nodes.push(walker.currentNode as Text);
  return nodes.filter(node => !node.parentElement?.closest('style, script'));
}

/** Where each sign of a text stands that is no blank. */
function signsOf(text: string): { signs: string; places: number[] } {
  const places = [...text.matchAll(/\S/g)].map(({ index }) => index);
  return { signs: text.replace(/\s/g, ''), places };
}

/**
 * What was copied, as a text area takes it. Plain text makes 103 of 10³, and only the HTML beside it tells. Where the two
 * differ, the plain text stands.
 */
export function clipboardText(data: DataTransfer): string {
  const plain = data.getData('text/plain');
  const html = data.getData('text/html');
  if (!/<su[bp]\b|vertical-align:\s*su/i.test(html)) return plain;

  const { signs, places } = signsOf(plain);
  const small: { element: Element; from: number; to: number; write: typeof raised }[] = [];
  let read = 0;
  for (const node of textNodes(html)) {
    const text = node.data.replace(/\s/g, '');
    if (!text) continue;
    const element = node.parentElement!.closest(`${RAISED}, ${LOWERED}`);
    // Only the plain text has the numbers of a list, and the letters of an equation.
    const from = element ? read : signs.indexOf(text, read);
    if (from < 0 || !signs.startsWith(text, from)) return plain;
    read = from + text.length;
    const last = small.at(-1);
    if (element && last?.element === element) last.to = read;
    else if (element)
      small.push({ element, from, to: read, write: element.matches(RAISED) ? raised : subscript });
  }
  let result = '';
  let copied = 0;
  for (const { from, to, write } of small) {
    const end = places[to - 1] + 1;
    result += plain.slice(copied, places[from]) + write(plain.slice(places[from], end));
    copied = end;
  }
  return result + plain.slice(copied);
}
