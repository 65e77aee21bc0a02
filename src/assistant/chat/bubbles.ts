/*
 * Turns chat turns into lit-html templates. A reply is parsed into a tree of nodes and drawn from
 * the top down, with marks wrapped around text and action nodes becoming buttons; the teacher's
 * own message is shown as typed, without parsing. All text enters as template values, so HTML tags
 * inside a reply appear as plain characters.
 */
import arrow from 'icon:arrow-right';
import bolt from 'icon:bolt';
import speaker from 'icon:volume-high';
import { html, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { type Mark, parseReply, type ReplyBlock, type ReplyNode } from '../../domain/assistant/reply';
import { speakText } from './read-aloud';
import { executeNavigate, insertQuizToLesson } from './reply-actions';
import { type Bubble, view } from './view-state';

const MARKS: Record<Mark, (content: unknown) => TemplateResult> = {
  code: content => html`<code>${content}</code>`,
  strong: content => html`<strong>${content}</strong>`,
  em: content => html`<em>${content}</em>`,
};

/**
 * Reply headings start at h3, since the panel's own title is an h2. Only the numbered list uses
 * start, and an undefined start counts from 1.
 */
const BLOCKS: Record<ReplyBlock['kind'], (children: unknown, start?: number) => TemplateResult> = {
  pre: children => html`<pre tabindex="0">${children}</pre>`,
  h1: children => html`<h3 class="ai-title">${children}</h3>`,
  h2: children => html`<h3>${children}</h3>`,
  h3: children => html`<h4>${children}</h4>`,
  ul: children => html`<ul>${children}</ul>`,
  ol: (children, start = 1) => html`<ol start=${start}>${children}</ol>`,
  li: children => html`<li>${children}</li>`,
  table: rows =>
    html`<div class="ai-table" role="region" aria-label="Table" tabindex="0"><table>${rows}</table></div>`,
  tr: children => html`<tr>${children}</tr>`,
  th: children => html`<th scope="col">${children}</th>`,
  td: children => html`<td>${children}</td>`,
};

const actionRow = (icon: TemplateResult, label: string, press: () => unknown) =>
  html`<div class="ai-action-row"><button class="btn btn-primary ai-action-btn" type="button" @click=${press}>${icon}<span>${label}</span></button></div>`;

function drawNode(node: ReplyNode): unknown {
  switch (node.kind) {
    case 'text':
      // The first mark ends up innermost: the marks strong, em on the text Hi give em around
      // strong around Hi.
      return node.marks.reduce<unknown>((content, mark) => MARKS[mark](content), node.text);
    case 'break':
      return html`<br />`;
    case 'navigate':
      return actionRow(arrow, node.label, () => executeNavigate(node.target));
    case 'quiz':
      return actionRow(bolt, `⚡ Add ${node.count} Items to My Active Lesson`, () =>
        insertQuizToLesson(node.topic),
      );
    default:
      return BLOCKS[node.kind](node.children.map(drawNode), node.start);
  }
}

export const renderMarkdown = (text?: string | null): TemplateResult =>
  html`${parseReply(text).map(drawNode)}`;

export function bubble({ id, role, content }: Bubble): TemplateResult {
  if (role === 'user') return html`<div id=${id} class="ovrana-ai-msg-user" dir="auto">${content}</div>`;
  // The button's id doubles as the key for reading aloud: speakText stores it as view.speakingId,
  // and the next redraw marks the matching button as pressed.
  const listenId = `tts-${id}`;
  const isRead = view.speakingId === listenId;
  // Every redraw builds every bubble again, so guard skips the parsing for as long as the content
  // stays the same string.
  return html`<div id=${id} class="ovrana-ai-msg-bot">
    <div dir="auto">${guard([content], () => renderMarkdown(content))}</div>
    <button id=${listenId} class="btn btn-quiet small ai-msg-tts-btn ${isRead ? 'speaking' : ''}" type="button"
      aria-pressed=${isRead} @click=${() => speakText(content, listenId)}>${speaker} Listen</button>
  </div>`;
}
