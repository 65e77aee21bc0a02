import arrowDown from 'icon:arrow-down';
import arrowUp from 'icon:arrow-up';
import gripVertical from 'icon:grip-vertical';
import { html, type TemplateResult } from 'lit-html';
import { seededShuffle } from '../../domain/basics/seeded-random';
import type { Block } from '../../domain/laboratory/content';
import { findById } from '../../ui/elements';
import { feedbackArea, mark, showFeedback } from './feedback';

// The order lives in the list's elements alone: a step is never drawn again without being drawn anew.
const itemsOf = (list: Element) => [...list.querySelectorAll<HTMLElement>('.mlab-order-item')];
const itemAt = (event: Event) => (event.target as Element).closest?.<HTMLElement>('.mlab-order-item');

export function _checkOrdering(blockId: string): void {
  const list = findById(`order-list-${blockId}`);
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

/** Moves the other items around this one, which would itself lose the focus and the finger that holds it. */
function moveTo(item: HTMLElement, place: number): void {
  const list = item.parentElement!;
  const items = itemsOf(list);
  const from = items.indexOf(item);
  if (place === from || !items[place]) return;
  if (place < from) item.after(...items.slice(place, from));
  else item.before(...items.slice(from + 1, place + 1));
  list.nextElementSibling!.textContent = `Place ${place + 1} of ${items.length}`;
}

function moveBy(event: Event, places: number): void {
  const item = itemAt(event)!;
  moveTo(item, itemsOf(item.parentElement!).indexOf(item) + places);
  item.scrollIntoView({ block: 'nearest' });
}

function dragTo(event: MouseEvent): void {
  const list = event.currentTarget as Element;
  const dragged = list.querySelector<HTMLElement>('.dragging');
  if (!dragged) return;
  const others = itemsOf(list).filter(item => item !== dragged);
  const next = getDragAfterElement(list, event.clientY);
  moveTo(dragged, next ? others.indexOf(next) : others.length);
}

function startDrag(event: DragEvent): void {
  const item = itemAt(event);
  // Some phones start a native drag when a finger rests on the grip, in the middle of ours.
  if (item?.classList.contains('dragging')) event.preventDefault();
  item?.classList.add('dragging');
  // Some browsers start no drag without data.
  event.dataTransfer?.setData('text/plain', '');
}

function dragOver(event: DragEvent): void {
  event.preventDefault();
  dragTo(event);
}

const endDrag = (event: Event) => itemAt(event)?.classList.remove('dragging');

/** A finger starts no native drag, so it drags by the grip; anywhere else on an item it scrolls the page. */
function takeGrip(event: PointerEvent): void {
  if (event.pointerType !== 'mouse') itemAt(event)?.classList.add('dragging');
}

/** The browser also cancels a mouse's pointer when a native drag begins, and that drag goes on. */
function releaseGrip(event: PointerEvent): void {
  if (event.pointerType !== 'mouse') endDrag(event);
}

export function ordering({ items }: Block<'ordering'>, blockId: string): TemplateResult {
  const drawn = seededShuffle([...items.entries()], Math.random).map(
    ([position, { text }], place) => html`
      <li id="order-item-${blockId}-${place}" class="mlab-order-item" draggable="true" data-idx=${position}>
        <span
          class="mlab-order-grip"
          @pointerdown=${takeGrip}
          @pointerup=${releaseGrip}
          @pointercancel=${releaseGrip}
        >${gripVertical}</span>
        <span class="mlab-order-text">${text} <span class="mlab-verdict"></span></span>
        <button
          class="btn btn-quiet btn-icon"
          type="button"
          aria-label="Move up: ${text}"
          @click=${(event: Event) => moveBy(event, -1)}
        >
          ${arrowUp}
        </button>
        <button
          class="btn btn-quiet btn-icon"
          type="button"
          aria-label="Move down: ${text}"
          @click=${(event: Event) => moveBy(event, 1)}
        >
          ${arrowDown}
        </button>
      </li>
    `,
  );
  return html`
    <div id="order-${blockId}" class="mlab-activity stack">
      <ol
        id="order-list-${blockId}"
        class="mlab-options"
        @dragstart=${startDrag}
        @dragover=${dragOver}
        @drop=${(event: Event) => event.preventDefault()}
        @dragend=${endDrag}
        @pointermove=${dragTo}
      >${drawn}</ol>
      <span class="visually-hidden" role="status"></span>
      <button class="btn mlab-check" type="button" @click=${() => _checkOrdering(blockId)}>Check Order</button>
      ${feedbackArea(`order-fb-${blockId}`)}
    </div>
  `;
}
