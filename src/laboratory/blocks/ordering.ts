import arrowDown from 'icon:arrow-down';
import arrowUp from 'icon:arrow-up';
import gripVertical from 'icon:grip-vertical';
import { html, type TemplateResult } from 'lit-html';
import type { Block } from '../../domain/laboratory/content';
import { seededShuffle } from '../../domain/seeded-random';
import { byId } from '../screen';
import { feedbackArea, mark, showFeedback } from './feedback';

// The order lives in the list's elements alone: a step is never drawn again without being drawn anew.
const itemsOf = (list: Element) => [...list.querySelectorAll<HTMLElement>('.mlab-order-item')];
const itemAt = (event: Event) => (event.target as Element).closest?.('.mlab-order-item');

export function _checkOrdering(blockId: string): void {
  const list = byId(`order-list-${blockId}`);
  if (!list) return;
  const items = itemsOf(list);
  let right = 0;
  for (const [place, item] of items.entries()) {
    const isRight = Number(item.dataset.idx) === place;
    mark(item, isRight, item.querySelector('.mlab-verdict'));
    if (isRight) right += 1;
  }
  if (right === items.length) showFeedback(`order-fb-${blockId}`, 'correct', 'Perfect order!');
  else
    showFeedback(`order-fb-${blockId}`, 'missed', `${right} out of ${items.length} in the correct position.`);
}

/** The first item whose middle lies below the pointer. */
const getDragAfterElement = (list: Element, y: number) =>
  itemsOf(list).find(item => {
    const { top, height } = item.getBoundingClientRect();
    return !item.classList.contains('dragging') && y < top + height / 2;
  });

function startDrag(event: DragEvent): void {
  itemAt(event)?.classList.add('dragging');
  // Some browsers start no drag without data.
  event.dataTransfer?.setData('text/plain', '');
}

function dragOver(event: DragEvent): void {
  event.preventDefault();
  const list = event.currentTarget as Element;
  const dragged = list.querySelector('.dragging');
  if (dragged) list.insertBefore(dragged, getDragAfterElement(list, event.clientY) ?? null);
}

/** Moves the neighbour and not the item, which would lose the focus. */
function move(event: Event, direction: 'up' | 'down'): void {
  const item = itemAt(event)!;
  const list = item.parentElement!;
  if (direction === 'up' && item.previousElementSibling) item.after(item.previousElementSibling);
  if (direction === 'down' && item.nextElementSibling) item.before(item.nextElementSibling);
  const items = itemsOf(list);
  list.nextElementSibling!.textContent = `Place ${items.indexOf(item as HTMLElement) + 1} of ${items.length}`;
}

export function ordering({ items }: Block<'ordering'>, blockId: string): TemplateResult {
  const drawn = seededShuffle([...items.entries()], Math.random).map(
    ([position, { text }], place) => html`
      <li id="order-item-${blockId}-${place}" class="mlab-order-item" draggable="true" data-idx=${position}>
        ${gripVertical}
        <span class="mlab-order-text">${text} <span class="mlab-verdict"></span></span>
        <button
          class="btn btn-quiet btn-icon"
          type="button"
          aria-label="Move up: ${text}"
          @click=${(event: Event) => move(event, 'up')}
        >
          ${arrowUp}
        </button>
        <button
          class="btn btn-quiet btn-icon"
          type="button"
          aria-label="Move down: ${text}"
          @click=${(event: Event) => move(event, 'down')}
        >
          ${arrowDown}
        </button>
      </li>
    `,
  );
  return html`
    <div id="order-${blockId}" class="mlab-activity">
      <ol
        id="order-list-${blockId}"
        class="mlab-options"
        @dragstart=${startDrag}
        @dragover=${dragOver}
        @drop=${(event: Event) => event.preventDefault()}
        @dragend=${(event: Event) => itemAt(event)?.classList.remove('dragging')}
      >${drawn}</ol>
      <span class="visually-hidden" role="status"></span>
      <button class="btn mlab-check" type="button" @click=${() => _checkOrdering(blockId)}>Check Order</button>
      ${feedbackArea(`order-fb-${blockId}`)}
    </div>
  `;
}
