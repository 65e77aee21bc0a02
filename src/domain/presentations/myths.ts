import { nonBlankLines } from '../basics/text';

/** How a myth and a fact are told apart on a slide of misconceptions. */

const MYTH =
  '(?:common |popular )?(?:myths?|misconceptions?|beliefs?)|false|fiction|wrong|incorrect|mito|akala(?: ng \\p{L}+)?|sabi-? ?sabi|haka-? ?haka|pamahiin|mali(?:ng (?:akala|haka|paniniwala|kaisipan|kaalaman|impormasyon|pag-?unawa))?|(?:hindi|di)[ -]totoo';
const FACT =
  'facts?(?: check)?|truth|reality|true|right|correct(?:ion)?|katotohanan|totoo|pagtatama|pagwawasto|(?:tama|wasto)(?:ng (?:paniniwala|kaisipan|kaalaman|impormasyon|pag-?unawa))?';
const LABEL = String.raw`(?:(?:the|ang|mga|scientific|siyentipikong) )*(?:(${MYTH})|(${FACT}))(?: ?\d+| ?[#(/][^:]{1,30})?["”’]?\s*`;
/** What a line says of itself: "Maling akala: …", "FACT - …", "Ang totoo ay …", "✅ …". "True or false: …" says neither. */
const OWN_LABEL = new RegExp(
  String.raw`^[^\p{L}]*${LABEL}(?:[:–—,]|[-.!](?=\s)|(?=(?:na|ay) )|$)|^\s*(?:([❌✖✗✘])|([✅✔✓☑]))`,
  'iu',
);
const LABEL_ALONE = new RegExp(String.raw`^[^\p{L}]*${LABEL}[:–—-]?\s*$`, 'iu');
const NEXT_LABEL = new RegExp(
  String.raw`(?:(?<=[.!?”"'|;→–—)])[\s|;→–—]+|\s+(?=[❌✖✗✘✅✔✓☑]))(?=[^\p{L}\p{N}]*${LABEL}:)`,
  'giu',
);

const WORD_AFTER_MARK = new RegExp(String.raw`^[^\p{L}\p{N}]+(?=${LABEL}[:–—])`, 'iu');

export type MythOrFact = 'myth' | 'fact';

function ownVerdict(point: string): MythOrFact | undefined {
  const [, myth, fact, cross, tick] = OWN_LABEL.exec(point) ?? [];
  if (myth || cross) return 'myth';
  return fact || tick ? 'fact' : undefined;
}

/** A label decides, and a line without one has none beside others that do. Where nobody wrote any, a myth comes first. */
export function verdictsOf(points: string[]): (MythOrFact | undefined)[] {
  const own = points.map(ownVerdict);
  if (own.some(Boolean)) return own;
  return points.map((point, position) =>
    position % 2 === 0 || /myth|misconception/i.test(point) ? 'myth' : 'fact',
  );
}

/** A line where neither colour nor mark tells a myth from a fact. */
export const withVerdict = (point: string, verdict?: MythOrFact): string =>
  !verdict || ownVerdict(point) ? point : `${verdict === 'myth' ? 'Myth' : 'Fact'}: ${point}`;

export const isVerdict = (text: string): boolean => LABEL_ALONE.test(text);

/** Models also put a label on a line of its own, or a myth and its fact into one. */
export function statementsOf(points: string[]): string[] {
  const lines = nonBlankLines(points.join('\n').replace(NEXT_LABEL, '\n')).map(line =>
    line.replace(/[\s|;→–—]+$/, ''),
  );
  const isLabelOf = (label = '', line = '') => isVerdict(label) && !ownVerdict(line);
  return lines.flatMap((line, at) => {
    if (at < lines.length - 1 && isLabelOf(line, lines[at + 1])) return [];
    const label = lines[at - 1];
    const statement = isLabelOf(label, line) ? `${label.replace(/[\s:–—-]+$/, '')}: ${line}` : line;
    // The mark that the views draw: "❌ Myth: …"
    return statement.replace(WORD_AFTER_MARK, '');
  });
}
