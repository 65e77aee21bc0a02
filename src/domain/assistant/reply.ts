import { EMPHASIS } from '../markdown';

/** A command that the service writes into a reply; it is drawn as a button. */
export type AssistantActionTag =
  { kind: 'navigate'; target: string; label: string } | { kind: 'quiz'; count: string; topic: string };

export type Mark = 'code' | 'strong' | 'em';

export interface ReplyBlock {
  kind: 'pre' | 'h1' | 'h2' | 'h3' | 'ul' | 'ol' | 'li' | 'table' | 'tr' | 'th' | 'td';
  /** the first number of an ordered list */
  start?: number;
  children: ReplyNode[];
}

export type ReplyNode =
  { kind: 'text'; text: string; marks: Mark[] } | { kind: 'break' } | AssistantActionTag | ReplyBlock;

const ACTION_TAG =
  /\[\[ACTION:(?:NAVIGATE\|target=([\w-]+)\|label=([^\]]+)|INSERT_QUIZ\|count=(\d+)\|topic=([^\]]+))\]\]/g;

/**
 * The rules work on the whole text one after the other, and each leaves tokens such as `<strong>` in it. The
 * reply's own "<" is escaped first, so it can't forge one. Action tags become numbered tokens, which keeps their
 * labels and topics out of the reach of every later rule.
 */
function takeActionTags(reply: string): { text: string; actions: AssistantActionTag[] } {
  const actions: AssistantActionTag[] = [];
  const text = reply
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(ACTION_TAG, (_, target, label, count, topic) => {
      actions.push(
        target
          ? { kind: 'navigate', target, label: unescaped(label) }
          : { kind: 'quiz', count, topic: unescaped(topic) },
      );
      return `<action ${actions.length - 1}>`;
    });
  return { text, actions };
}

const unescaped = (text: string) =>
  text
    .replace(/&lt;/g, '<')
    .replace(/&#(\d+);/g, (_, code) => String.fromCharCode(code))
    .replace(/&amp;/g, '&');

/** "\*" is an asterisk that no rule may take for a mark. */
const hideEscaped = (text: string) =>
  text.replace(/```[\s\S]*?```|`[^`\n]+`|\\([*_#|`])/g, (found, sign?: string) =>
    sign ? `&#${sign.charCodeAt(0)};` : found,
  );

const TABLE =
  /^[^\S\n]*\|.*\n[^\S\n]*\|[^\S\n]*:?-+:?[^\S\n]*(?:\|[^\S\n]*:?-+:?[^\S\n]*)*\|?[^\S\n]*(?:\n[^\S\n]*\|.*)*(?:\n|$)/gm;

function tableTokens(lines: string): string {
  const row = (line: string, cell: 'th' | 'td') => {
    const cells = line.replace(/^\s*\||\|\s*$/g, '').split('|');
    return `<tr>${cells.map(text => `<${cell}>${text.trim().replace(/&lt;br ?\/?>/gi, '\n')}</${cell}>`).join('')}</tr>`;
  };
  const [head, , ...body] = lines.trim().split('\n');
  return `<table>${row(head, 'th')}${body.map(line => row(line, 'td')).join('')}</table>`;
}

/** Items at any depth, with the indented lines that go on with one. A list takes its last line break along. */
const LIST =
  /^[^\S\n]*(?:[-*]|\d+\.)[^\S\n].+(?:\n(?:[^\S\n]*(?:[-*]|\d+\.)[^\S\n].+|[^\S\n]{2,}\S.*))*(?:\n|$)/gm;
const ITEM = /^(\s*)(?:[-*]|(\d+)\.)\s(.+)$/;

/** Questions with their choices between them are one list each, so a list keeps its first number. */
function listTokens(lines: string): string {
  const open: { indent: number; name: 'ul' | 'ol' }[] = [];
  let tokens = '';
  const close = () => {
    tokens += `</li></${open.pop()!.name}>`;
  };
  for (const line of lines.split('\n').filter(Boolean)) {
    const [, space, number, text] = ITEM.exec(line) ?? [];
    if (!text) {
      tokens += `\n${line.trim()}`;
      continue;
    }
    const indent = space.replace(/\t/g, '    ').length;
    const name = number ? 'ol' : 'ul';
    // Numbers that are set right ("9." over "10.") stand a blank apart.
    const isDeeper = () => !open.length || indent > open.at(-1)!.indent + 1;
    while (!isDeeper() && (indent < open.at(-1)!.indent - 1 || name !== open.at(-1)!.name)) close();
    if (isDeeper()) {
      open.push({ indent, name });
      tokens += number ? `<ol ${number}>` : '<ul>';
    } else tokens += '</li>';
    tokens += `<li>${text.trim()}`;
  }
  while (open.length) close();
  return tokens;
}

const STARS = ['<em>$</em>', '<strong>$</strong>', '<strong><em>$</em></strong>'];

const emphasisTokens = (_: string, { length }: string, text: string): string =>
  STARS[length - 1].replace('$', () => text.replace(EMPHASIS, emphasisTokens));

const applyRules = (text: string) =>
  hideEscaped(text.replace(/\r\n?|[\u2028\u2029]/g, '\n'))
    .replace(/```([\s\S]*?)```/g, (_, code: string) => `<pre>${code.trim()}</pre>`)
    .replace(/`([^`\n]+)`/g, '<code>$1</code>')
    .replace(
      /^(#{1,3})#*[^\S\n]+(.*)$/gm,
      (_, { length }: string, title) => `<h${length}>${title}</h${length}>`,
    )
    .replace(EMPHASIS, emphasisTokens)
    .replace(TABLE, tableTokens)
    .replace(LIST, listTokens)
    .replace(/\n(?=<(?:ul|ol|table|pre|h\d|action)\b)/g, '')
    .replace(/(<\/(?:ul|ol|table|pre|h\d)>|<action \d+>)\n/g, '$1');

const isMark = (name: string): name is Mark => name === 'code' || name === 'strong' || name === 'em';

/** Tokens may overlap, as in bold text that runs into a list: marks are kept on the texts, and only blocks nest. */
function buildTree(tokens: string, actions: AssistantActionTag[]): ReplyNode[] {
  const root: ReplyNode[] = [];
  const open: ReplyBlock[] = [];
  const marks = new Set<Mark>();
  const add = (node: ReplyNode) => (open.at(-1)?.children ?? root).push(node);
  const begin = (block: ReplyBlock) => {
    add(block);
    open.push(block);
  };

  for (const [text, closing, name, number] of tokens.matchAll(/<(\/?)(\w+)(?: (\d+))?>|\n|[^<\n]+/g)) {
    const kind = name as ReplyBlock['kind'];
    if (text === '\n') add({ kind: 'break' });
    else if (!name) add({ kind: 'text', text: unescaped(text), marks: [...marks] });
    else if (name === 'action') add(actions[Number(number)]);
    else if (isMark(name)) marks[closing ? 'delete' : 'add'](name);
    else if (closing) {
      const depth = open.map(block => block.kind).lastIndexOf(kind);
      if (depth >= 0) open.length = depth;
    } else {
      // A code block that ends inside a list has closed that list.
      if (kind === 'li' && !/^[uo]l$/.test(open.at(-1)?.kind ?? '')) begin({ kind: 'ul', children: [] });
      begin({ kind, ...(number && { start: Number(number) }), children: [] });
    }
  }
  return root;
}

/** A reply's markdown and action tags as a tree, which holds nothing but texts and our own few kinds of node. */
export function parseReply(reply: string | null | undefined): ReplyNode[] {
  const { text, actions } = takeActionTags(reply ?? '');
  return buildTree(applyRules(text), actions);
}

/** A reply as it is read aloud. */
export const spokenText = (reply: string): string =>
  reply.replace(/\[\[ACTION:[\s\S]*?\]\]/g, '').replace(/[*_#`~[\]()>|\\-]/g, ' ');
