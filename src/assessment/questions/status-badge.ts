import check from 'icon:check';
import lock from 'icon:lock';
import xmark from 'icon:xmark';
import { html, render, type TemplateResult } from 'lit-html';
import { Directive, directive, type ElementPart } from 'lit-html/directive.js';
import { isQuestionIndexAnswered, isQuestionLocked } from './locks';

type State = readonly [icon: TemplateResult, text: string, className: string];

const SET: State = [lock, 'Answer Set', 'q-answered q-set ok'];
const CHOSEN: State = [check, 'Option Selected (Click Set Answer)', 'q-answered info'];
const ANSWERED: State = [check, 'Answered', 'q-answered info'];
const OPEN: State = [xmark, 'Not Answered', 'q-unanswered'];

const shownStates = new WeakMap<Element, State>();

function draw(badge: Element, state: State): void {
  if (shownStates.get(badge) === state) return;
  shownStates.set(badge, state);
  const [icon, text, className] = state;
  badge.className = `q-status-badge badge ${className}`;
  render(html`${icon} ${text}`, badge as HTMLElement);
}

/** In place of `ref`, which would add a kilobyte to what every student loads. */
const badgeContent = directive(
  class extends Directive {
    render(_: State) {}
    override update({ element }: ElementPart, [state]: [State]) {
      draw(element, state);
    }
  },
);

/** The badge draws its own inside, so that a key typed changes it without drawing the card again. */
export function getQuestionStatusBadge(globalIndex: number): TemplateResult {
  const state = isQuestionLocked(globalIndex) ? SET : isQuestionIndexAnswered(globalIndex) ? CHOSEN : OPEN;
  return html`<span id="q-status-${globalIndex}" ${badgeContent(state)}></span>`;
}

export function updateStatusBadge(globalIndex: number | string): void {
  const badge = document.getElementById(`q-status-${globalIndex}`);
  if (!badge) return;
  // The longer text would make way for the shorter one, and move the choices under the thumb.
  const answered = shownStates.get(badge) === CHOSEN ? CHOSEN : ANSWERED;
  draw(badge, isQuestionIndexAnswered(Number(globalIndex)) ? answered : OPEN);
}
