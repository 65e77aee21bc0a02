/*
 * Turns one block of a topic's content into a template, choosing by its type. Plain text, lists,
 * callouts and pictures are drawn here; the interactive types are passed on to the modules that
 * also handle their answers. Those that need element ids get a block id made of topic, step and
 * position. The stylesheet for the blocks comes in with this module.
 */
import film from 'icon:film';
import image from 'icon:image';
import lightbulb from 'icon:lightbulb';
import quoteLeft from 'icon:quote-left';
import triangleExclamation from 'icon:triangle-exclamation';
import { html, type TemplateResult } from 'lit-html';
import type { Block, ContentBlock } from '../../domain/laboratory/content';
import { checkpoint, quiz, trueFalse } from './choices';
import { fillBlank } from './fill-blank';
import { matching } from './matching';
import { ordering } from './ordering';
import { renderLinkUpload } from './output-link';
import { checklist, flashcards, reflection, rubric } from './self-checks';
import './blocks.css';

const listItems = (items: string[]) => items.map(item => html`<li>${item}</li>`);

const terms = ({ items }: Block<'terms'>) => html`
  <dl class="mlab-terms">${items.map(({ term, def }) => html`<dt>${term}</dt><dd>${def}</dd>`)}</dl>
`;

/**
 * The example is optional: when it is missing or empty, its line with the quotation mark is left
 * out.
 */
const word = ({ word, definition, example }: Block<'vocabulary'>['items'][number]) => html`
  <div class="mlab-word">
    <dt>${word}</dt>
    <dd>${definition}</dd>
    ${example && html`<dd class="soft small">${quoteLeft} ${example}</dd>`}
  </div>
`;

/**
 * Without a source there is no image to load, so a placeholder shows the caption, or else a word
 * for the kind. A plain image without either gets "Screenshot" too.
 */
function picture({ type, src, caption }: Block<'image' | 'screenshot' | 'gif'>) {
  const isAnimation = type === 'gif';
  if (!src) {
    const text = caption || (isAnimation ? 'GIF Animation' : 'Screenshot');
    return html`<p class="mlab-placeholder empty-state">${isAnimation ? film : image}<br />${text}</p>`;
  }
  // The caption is already the image's alternative text. Hiding the visible one from screen
  // readers keeps them from reading it twice.
  return html`
    <figure class="mlab-figure stack centred ${isAnimation ? 'mlab-gif' : ''}">
      <img src=${src} alt=${caption ?? ''} />
      ${caption && html`<figcaption class="hint" aria-hidden="true">${caption}</figcaption>`}
    </figure>
  `;
}

export function renderContentBlock(
  block: ContentBlock,
  topicId: string,
  stepIndex: number,
  position: number,
): TemplateResult {
  // For topic "topic", step 3 and position 1 this gives `topic-3-1`. Handlers find their fields
  // and feedback areas by ids built on it, so two blocks shown together must not share one.
  const blockId = `${topicId}-${stepIndex}-${position}`;
  switch (block.type) {
    case 'heading':
      return html`<h3 class="mlab-heading">${block.text}</h3>`;
    case 'paragraph':
      return html`<p class="mlab-paragraph">${block.text}</p>`;
    case 'list':
      return html`<ul class="mlab-list">${listItems(block.items)}</ul>`;
    case 'questions':
      return html`<ol class="mlab-questions">${listItems(block.items)}</ol>`;
    case 'terms':
      return terms(block);
    case 'vocabulary':
      return html`<dl class="mlab-cards columns">${block.items.map(word)}</dl>`;
    case 'tip':
      return html`
        <p class="mlab-callout info">
          ${lightbulb}<span><span class="visually-hidden">Tip: </span>${block.text}</span>
        </p>
      `;
    case 'warning':
      return html`
        <p class="mlab-callout warn">
          ${triangleExclamation}<span><span class="visually-hidden">Warning: </span>${block.text}</span>
        </p>
      `;
    case 'image':
    case 'screenshot':
    case 'gif':
      return picture(block);
    // Gets topic and step instead of the block id, so its ticks do not hang on the block's
    // position: moving it within the step leaves them in place.
    case 'checklist':
      return checklist(block, topicId, stepIndex);
    case 'quiz':
      return quiz(block, blockId);
    case 'truefalse':
      return trueFalse(block, blockId);
    case 'fillblank':
      return fillBlank(block, blockId);
    case 'matching':
      return matching(block, blockId);
    case 'ordering':
      return ordering(block, blockId);
    case 'flashcards':
      return flashcards(block);
    case 'rubric':
      return rubric(block);
    // Gets the topic alone, so what is written does not depend on the step or position of the
    // block.
    case 'reflection':
      return reflection(block, topicId);
    case 'checkpoint':
      return checkpoint(block, blockId);
    case 'upload':
      return renderLinkUpload(block, topicId, stepIndex);
    // Content may hold a type that is not in the union. Its text is drawn as a plain paragraph,
    // which is why the cast is needed, and the rest of the step still appears.
    default:
      return html`<p>${(block as { text?: string }).text}</p>`;
  }
}
