/** "**um**" in "k**um**ain" */
const BOLD_PART_OF_WORD = String.raw`\*\*[\p{L}-]+\*\*`;

/** "**Una**: ang *bayanihan*", "**Answer:**B" and "k**um**ain" */
export const EMPHASIS = new RegExp(
  [
    // What opens it. The asterisks of "2*3", "(x+1)*2" and "/* a comment in CSS */" don't.
    String.raw`(?:(?<![\p{L}\p{N}*)]|(?<!\S)\/)|(?<=\p{L})(?=${BOLD_PART_OF_WORD}))`,
    String.raw`(\*{1,3})(?=[^\s*),.;:!?])`,
    // The text. A bold one can hold single asterisks.
    String.raw`((?:.*?|(?<=\*\*)[^*]*)[^\s*])\1`,
    // What closes it. A letter follows right behind a label or a part of a word only.
    String.raw`(?:(?![\p{L}\p{N}*])|(?<=[.:?!]\*\*)(?!\*)|(?<=${BOLD_PART_OF_WORD})(?=\p{L}))`,
  ].join(''),
  'gu',
);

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
