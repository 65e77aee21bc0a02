/**
 * A lesson about web pages needs its tags. An address that ends in ".html" doesn't make it one. In JSON, the n of
 * a line break may stand right before the word.
 */
const ABOUT_HTML = /(^|\\[nrt]|[^\w./-])(x?html\d?|hypertext)\b/i;

const ANY_TAG = /<\/?[a-z][a-z\d]*(\s[^<>]*)?\/?>/i;

/** A pair of formatting tags, of nested equal ones the innermost. One without its partner may be what the text is about. */
const PAIR =
  /<(a|b|strong|i|em|u|s|small|big|mark|font|span|center|sup|sub|p|div|ul|ol|li|h[1-6])(?:\s[^<>]*)?>((?:(?!<\1[\s>])[\s\S])*?)<\/\1\s*>/gi;
const BLOCK_END = /<\/(p|div|ul|ol|li|h[1-6])\s*>/i;

const pairs = (signs: string, small: string) => new Map(Array.from(signs, (sign, at) => [sign, small[at]]));
const RAISED = pairs('0123456789+-−=()nio', '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻⁼⁽⁾ⁿⁱ°');
const LOWERED = pairs('0123456789+-−=()nirkx', '₀₁₂₃₄₅₆₇₈₉₊₋₋₌₍₎ₙᵢᵣₖₓ');

/** "x²" and "H₂O"; what has no small letters of its own becomes "x^(a+b)" and "v_(max)". */
function inSmall(text: string, letters: Map<string, string>, mark: string): string {
  const small = Array.from(text, sign => letters.get(sign));
  if (small.every(Boolean)) return small.join('');
  if (/^(st|nd|rd|th|tm)$/i.test(text)) return text;
  return mark + (text.length > 1 ? `(${text})` : text);
}

export const raised = (text: string): string => inSmall(text, RAISED, '^');
export const subscript = (text: string): string => inSmall(text, LOWERED, '_');

function withoutPair(pair: string, tag: string, content: string): string {
  const inner = content.replace(PAIR, withoutPair);
  const text = inner.trim();
  switch (tag.toLowerCase()) {
    case 'sup':
      return raised(text);
    case 'sub':
      return subscript(text);
    case 'a': {
      const [, address = ''] = /^<a\s[^>]*href\s*=\s*["']?(https?:[^"'\s>]+)/i.exec(pair) ?? [];
      return address && !text.includes(address) ? `${text} (${address})` : text;
    }
    case 'li':
      return `\n- ${text}`;
    case 'ol': {
      let number = 0;
      return `\n${text.replace(/^- /gm, () => `${++number}. `)}\n`;
    }
    default:
      return BLOCK_END.test(`</${tag}>`) ? `\n${text}\n` : inner;
  }
}

/** Names and their signs, in turn. */
export const signTable = (table: string): Map<string, string> =>
  new Map(Array.from(table.matchAll(/(\w+) (\S+)/g), ([, name, sign]) => [name, sign]));

const ENTITIES =
  signTable(`amp & lt < gt > quot " apos ' deg ° times × divide ÷ minus − plusmn ± frac12 ½ ndash –
mdash — hellip … lsquo ‘ rsquo ’ ldquo “ rdquo ” bull • aacute á eacute é iacute í oacute ó uacute ú ntilde ñ Ntilde Ñ`).set(
    'nbsp',
    ' ',
  );

const characterOf = (entity: string, name: string) =>
  /^#\d{2,5}$/.test(name) ? String.fromCharCode(Number(name.slice(1))) : (ENTITIES.get(name) ?? entity);

function formatted(text: string): string {
  // The rows of a Markdown table need their line breaks as tags.
  let plain = text.replace(/^[^\S\n]*\|.*|<br\s*\/?>\n?/gim, found => (found[0] === '<' ? '\n' : found));
  const hasBlocks = BLOCK_END.test(plain);
  for (let before = ''; before !== plain; ) {
    before = plain;
    plain = plain.replace(PAIR, withoutPair);
  }
  if (hasBlocks) plain = plain.replace(/\n{3,}/g, '\n\n').trim();
  return plain.replace(/&(#\d+|\w+);/g, characterOf);
}

const CODE = /(```[\s\S]*?```|`[^`\n]+`)/;
/** It is parsed later, and a line break or a quotation mark within its texts would spoil it. */
export const JSON_TEXT = /^\s*(\{\s*"|\[\s*["{])[\s\S]*[\]}]\s*$/;

export const outsideCode = (text: string, change: (part: string) => string): string =>
  text
    .split(CODE)
    .map((part, at) => (at % 2 ? part : change(part)))
    .join('');

/**
 * "Ano ang kahulugan ng salitang may salungguhit?" has to show which word that is, and plain text underlines none. Where
 * pupils are told "Salungguhitan ang pandiwa" or "Lagyan ng salungguhit", they underline themselves.
 */
export const asksForUnderlined = (text: string): boolean =>
  /underlined|the underline\b|\bmay guhit|\B[ns]alungguhit|(?<!\bng )\bsalungguhit(?!an)/i.test(text);
const UNDERLINED = /<u>([^<]*[\p{L}\d][^<]*)<\/u>|(?<!\S)\*\*(\p{Ll}[^*\n]*)\*\*/gu;

/**
 * Models write HTML where a tool shows plain text. Gives the function that makes plain text of a reply's texts.
 * Where the teacher has written tags or asks about HTML, they are the subject, and stay.
 */
export function tagRemover(request: unknown, reply: string): (text: string) => string {
  const hasUnderlined = asksForUnderlined(reply);
  let isAboutHtml: boolean | undefined;
  const readSubject = () => {
    const asked = JSON.stringify(request);
    return ANY_TAG.test(asked) || ABOUT_HTML.test(asked) || ABOUT_HTML.test(reply);
  };
  return sent => {
    const text = hasUnderlined ? sent.replace(UNDERLINED, '“$1$2”') : sent;
    if (!/[<&]/.test(text) || JSON_TEXT.test(text)) return text;
    isAboutHtml ??= readSubject();
    return isAboutHtml ? text : outsideCode(text, formatted);
  };
}
