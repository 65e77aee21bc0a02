/** A command that the service writes into a reply; it is drawn as a button. */
export type AssistantActionTag =
  { kind: 'navigate'; target: string; label: string } | { kind: 'quiz'; count: string; topic: string };

export type Mark = 'code' | 'strong' | 'em';

export interface ReplyBlock {
  kind: 'pre' | 'h1' | 'h2' | 'h3' | 'ul' | 'ol' | 'li';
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

const unescaped = (text: string) => text.replace(/&lt;/g, '<').replace(/&amp;/g, '&');

// One pass finds both kinds: a list takes its last line break along, and the next one would lose its line start.
const LIST = /^(?:[-*][^\S\n].+(?:\n|$))+|^(?:\d+\.[^\S\n].+(?:\n|$))+/gm;

/** Questions with their choices between them are one list each, so a list keeps its first number. */
function listTokens(lines: string): string {
  const start = /^\d+/.exec(lines)?.[0];
  const items = lines
    .split('\n')
    .filter(Boolean)
    .map(line => `<li>${line.replace(/^\S+/, '').trim()}</li>`)
    .join('');
  return start ? `<ol ${start}>${items}</ol>` : `<ul>${items}</ul>`;
}

const applyRules = (text: string) =>
  text
    .replace(/\r\n?|[\u2028\u2029]/g, '\n')
    .replace(/```([\s\S]*?)```/g, (_, code: string) => `<pre>${code.trim()}</pre>`)
    .replace(/`([^`\n]+)`/g, '<code>$1</code>')
    .replace(
      /^(#{1,3})[^\S\n]+(.*)$/gm,
      (_, { length }: string, title) => `<h${length}>${title}</h${length}>`,
    )
    .replace(/\*\*([^\s*][^*]*)\*\*/g, '<strong>$1</strong>')
    .replace(/(^|[^*])\*([^\s*][^*\n]*)\*(?!\*)/g, '$1<em>$2</em>')
    .replace(LIST, listTokens)
    .replace(/\n(?=<(?:ul|ol|pre|h\d|action)\b)/g, '')
    .replace(/(<\/(?:ul|ol|pre|h\d)>|<action \d+>)\n/g, '$1');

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
  reply.replace(/\[\[ACTION:[\s\S]*?\]\]/g, '').replace(/[*_#`~[\]()>-]/g, ' ');
