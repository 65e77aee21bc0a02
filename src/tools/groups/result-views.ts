/*
 * Turns groups, seat plans and picks into lit templates. Groups and picks share one card; seats
 * are table cells. The views work out counts and estimated text widths from the data and pass them
 * on as CSS custom properties, so the style sheet can fit the text to the room. Names are inserted
 * as text, never as markup.
 */
import { html, type TemplateResult } from 'lit-html';
import type { Groups, SeatPlan } from '../../domain/tools/groups';

/**
 * The colours start over with the ninth card: 8 % 8 = 0.
 */
const groupColors = ['#4f46e5', '#059669', '#d97706', '#dc2626', '#7c3aed', '#0891b2', '#c026d3', '#65a30d'];

const card = (index: number, head: TemplateResult, body: TemplateResult) =>
  html`<div class="gg-group" .style=${`--group: ${groupColors[index % groupColors.length]}`}>
    <div class="gg-group-head">${head}</div>
    ${body}
  </div>`;

export function groupsView({ groups }: Groups): TemplateResult {
  // At most four groups to a row: 5 groups give 2 rows and then Math.ceil(5 / 2) = 3 columns.
  const rows = Math.ceil(groups.length / 4);
  // The first group stands for the height of them all, so there has to be at least one. With 6
  // names in it, 2 rows make 2 * (6 + 2) = 16 lines.
  const lines = rows * (groups[0].length + 2);
  // Here the whole name counts, not its longest word as in a seat.
  const width = commonWidth(groups.flat(), name => 0.55 * name.length);
  const columns = Math.ceil(groups.length / rows);
  return html`<div class="gg-groups" .style=${`--columns: ${columns}; --lines: ${lines}; --width: ${width}`}>
    ${groups.map((names, i) =>
      card(
        i,
        html`<h3>Group ${i + 1}</h3> <span class="badge">${names.length} members</span>`,
        html`<ol class="gg-members">${names.map(name => html`<li>${name}</li>`)}</ol>`,
      ),
    )}
  </div>`;
}

/** About the width of a name's longest word, in em: what its seat has to hold in one piece. */
const wordWidth = (name: string) =>
  Math.max(
    ...name
      .split(/(?<=-)|\s/)
      .map(word => [...word].reduce((width, letter) => width + (/\p{Lu}/u.test(letter) ? 0.78 : 0.62), 0)),
  );

/** One size for nearly all names; a few long ones are set smaller, and don't shrink the rest. */
function commonWidth(names: string[], widthOf = wordWidth): number {
  // Empty seats would pull the common width down.
  const widths = names.filter(Boolean).map(widthOf);
  // Of 20 widths it takes index Math.floor(0.9 * 19) = 17, so the two widest don't count.
  return widths.sort((a, b) => a - b)[Math.floor(0.9 * (widths.length - 1))];
}

/**
 * A name wider than the common width brings its own; a shorter one keeps the common width, so it
 * isn't set larger than the rest.
 */
const seat = (name: string, number: number, width: number) =>
  name
    ? html`<td .style=${`--word: ${Math.max(width, wordWidth(name))}`}><span class="gg-seat-number">${number}</span> ${name}</td>`
    : html`<td class="gg-empty">Empty</td>`;

export function seatsView({ grid, cols }: SeatPlan): TemplateResult {
  const width = commonWidth(grid.flat());
  // Numbers run on from row to row: with 5 columns, the third seat of the second row is 1 * 5 + 2
  // + 1 = 8.
  const row = (names: string[], index: number) =>
    html`<tr>${names.map((name, col) => seat(name, index * cols + col + 1, width))}</tr>`;
  return html`<p class="gg-front">FRONT OF CLASSROOM</p>
    <div class="gg-room" role="region" aria-label="Seats" tabindex="0">
      <table class="gg-seats" .style=${`--seats: ${cols}; --rows: ${grid.length}`}>
        ${grid.map(row)}
      </table>
    </div>`;
}

/**
 * `remaining` is the number after the whole pick, so it is the same on each card.
 */
export const picksView = (names: string[], remaining: number): TemplateResult =>
  html`<div class="gg-groups gg-picks">
    ${names.map((name, i) =>
      card(
        i,
        html`<h3>Picked #${i + 1}</h3>`,
        html`<p class="gg-picked">${name}</p> <p class="hint">${remaining} remaining</p>`,
      ),
    )}
  </div>`;
