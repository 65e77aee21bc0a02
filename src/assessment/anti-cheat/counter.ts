/*
 * Draws the violation counter and its foldable list with lit-html into one element, which
 * createViolationCounter must have put on the page first. Each update renders the whole content
 * again from the count and log it is given; without the element it does nothing.
 */
import shield from 'icon:shield-halved';
import { html, render } from 'lit-html';
import { MAX_VIOLATIONS } from '../../domain/attempts/max-violations';
import type { ViolationLogEntry } from '../../domain/attempts/violation-report';
import { byId, findById } from '../../ui/elements';

/**
 * Kept outside the drawing, so that a new violation does not fold a list the student has opened.
 */
let isOpen = false;

function entry({ type, details }: ViolationLogEntry) {
  return html`<li><strong>${type}</strong><span class="small">${details}</span></li>`;
}

/** Draws the counter where it stands now: the bar of the timer takes it along when the header scrolls away. */
export function updateViolationList(count: number, log: readonly ViolationLogEntry[]): void {
  const counter = findById('violation-counter');
  if (!counter) return;
  counter.classList.toggle('violations-clear', count === 0);
  // With a maximum of 5, a count of 3 is high, and 4 or more is last; the two classes are never on
  // together.
  counter.classList.toggle('violations-high', count === MAX_VIOLATIONS - 2);
  counter.classList.toggle('violations-last', count >= MAX_VIOLATIONS - 1);
  // Holds the count and log of this drawing; the next update replaces the handler along with them.
  const toggleCounter = () => {
    isOpen = !isOpen;
    updateViolationList(count, log);
  };
  render(
    html`<button
        id="violation-counter-main"
        type="button"
        aria-expanded=${isOpen}
        aria-controls="violation-counter-content"
        @click=${toggleCounter}
      >
        ${shield}<span>Violations: </span
        ><span id="violation-counter-collapsed"><span id="violation-count">${count}</span>/${MAX_VIOLATIONS}</span>
      </button>
      <div id="violation-counter-content" ?hidden=${!isOpen}>
        <strong><span id="violation-count-expanded">${count}</span>/${MAX_VIOLATIONS} Violations</strong>
        <ol id="violation-list">
          ${log.length ? log.map(entry) : html`<li class="violations-none">No violations yet</li>`}
        </ol>
      </div>`,
    counter,
  );
}

export function createViolationCounter(): void {
  // Removing an earlier counter first keeps its id unique when this is called twice.
  hideViolationCounter();
  isOpen = false;
  const counter = document.createElement('div');
  counter.id = 'violation-counter';
  byId('violation-counter-container').append(counter);
}

export function hideViolationCounter(): void {
  findById('violation-counter')?.remove();
}
