import arrow from 'icon:arrow-right';
import bolt from 'icon:bolt';
import speaker from 'icon:volume-high';
import { html, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { type Mark, parseReply, type ReplyNode } from '../../domain/assistant/reply';
import { speakText } from './read-aloud';
import { executeNavigate, insertQuizToLesson } from './reply-actions';
import { type Bubble, view } from './view-state';

const MARKS: Record<Mark, (content: unknown) => TemplateResult> = {
  code: content => html`<code>${content}</code>`,
  strong: content => html`<strong>${content}</strong>`,
  em: content => html`<em>${content}</em>`,
};

const actionRow = (icon: TemplateResult, label: string, press: () => unknown) =>
  html`<div class="ai-action-row"><button class="btn btn-primary ai-action-btn" type="button" @click=${press}>${icon}<span>${label}</span></button></div>`;

function drawNode(node: ReplyNode): unknown {
  const children = 'children' in node && node.children.map(drawNode);
  switch (node.kind) {
    case 'text':
      return node.marks.reduce<unknown>((content, mark) => MARKS[mark](content), node.text);
    case 'break':
      return html`<br />`;
    case 'navigate':
      return actionRow(arrow, node.label, () => executeNavigate(node.target));
    case 'quiz':
      return actionRow(bolt, `⚡ Add ${node.count} Items to My Active Lesson`, () =>
        insertQuizToLesson(node.topic),
      );
    case 'pre':
      return html`<pre tabindex="0">${children}</pre>`;
    case 'h1':
      return html`<h3 class="ai-title">${children}</h3>`;
    case 'h2':
      return html`<h3>${children}</h3>`;
    case 'h3':
      return html`<h4>${children}</h4>`;
    case 'ul':
      return html`<ul>${children}</ul>`;
    case 'ol':
      return html`<ol start=${node.start ?? 1}>${children}</ol>`;
    case 'li':
      return html`<li>${children}</li>`;
    case 'table':
      return html`<div class="ai-table" role="region" aria-label="Table" tabindex="0"><table>${children}</table></div>`;
    case 'tr':
      return html`<tr>${children}</tr>`;
    case 'th':
      return html`<th scope="col">${children}</th>`;
    case 'td':
      return html`<td>${children}</td>`;
  }
}

export const renderMarkdown = (text?: string | null): TemplateResult =>
  html`${parseReply(text).map(drawNode)}`;

export function bubble({ id, role, content }: Bubble): TemplateResult {
  if (role === 'user') return html`<div id=${id} class="ovrana-ai-msg-user" dir="auto">${content}</div>`;
  const listenId = `tts-${id}`;
  const isRead = view.speakingId === listenId;
  return html`<div id=${id} class="ovrana-ai-msg-bot">
    <div dir="auto">${guard([content], () => renderMarkdown(content))}</div>
    <button id=${listenId} class="btn btn-quiet small ai-msg-tts-btn ${isRead ? 'speaking' : ''}" type="button"
      aria-pressed=${isRead} @click=${() => speakText(content, listenId)}>${speaker} Listen</button>
  </div>`;
}
