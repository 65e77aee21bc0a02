/** "**Una**: ang *bayanihan*", "**Answer:**B" and "k**um**ain", but not "2 * 3", "2**3", "(x+1)*(x+2)*(x+3)", "(*)" or a comment in CSS. */
export const EMPHASIS =
  /(?:(?<![\p{L}\p{N}*)]|(?<!\S)\/)|(?<=\p{L})(?=\*\*[\p{L}-]+\*\*))(\*{1,3})(?=[^\s*),.;:!?])((?:.*?|(?<=\*\*)[^*]*)[^\s*])\1(?:(?![\p{L}\p{N}*])|(?<=[.:?!]\*\*)(?!\*)|(?<=\*\*[\p{L}-]+\*\*)(?=\p{L}))/gu;

/** "# of pupils" is none. */
const HEADING_MARK = /^[ \t]*#{2,6}[ \t]+/gm;
const LINK = /\[([^\]\n]+)\]\((https?:[^\s)]+)\)/g;
/** "- 5" may be a number. */
const LIST_MARK = /^\s*(?:[-*]\s+(?=[\p{L}"“])|•\s*)/u;

const NEXT_MARK = /\n\s*[-*•]\s/;

/** Models write Markdown even where a tool shows plain text. Lists draw their own bullets; an item may hold a list. */
export function withoutMarkdown(text: string, isListItem = false): string {
  const plain = text
    .replace(HEADING_MARK, '')
    .replace(EMPHASIS, '$2')
    .replace(LINK, (_link, name, address) => (name === address ? name : `${name} (${address})`));
  return isListItem && !NEXT_MARK.test(plain) ? plain.replace(LIST_MARK, '') : plain;
}

const TABLE_RULE = /^[ \t]*\|?[ \t]*:?-{2,}:?[ \t]*(\|[ \t:-]*)+$\n?/gm;

/** The rows of a table as lines, "Egypt | Nile", for papers that draw none. */
export const withoutTableMarks = (text: string): string =>
  text.search(TABLE_RULE) < 0
    ? text
    : text.replace(TABLE_RULE, '').replace(/^[ \t]*\|(.*)\|[ \t]*$/gm, (_row, cells) => cells.trim());
