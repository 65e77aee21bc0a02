import { html, type TemplateResult } from 'lit-html';
import type { Groups, SeatPlan } from '../../domain/tools/groups';

const groupColors = ['#4f46e5', '#059669', '#d97706', '#dc2626', '#7c3aed', '#0891b2', '#c026d3', '#65a30d'];

const card = (index: number, head: TemplateResult, body: TemplateResult) =>
  html`<div class="gg-group" .style=${`--group: ${groupColors[index % groupColors.length]}`}>
    <div class="gg-group-head">${head}</div>
    ${body}
  </div>`;

export const groupsView = ({ groups }: Groups): TemplateResult =>
  html`<div class="gg-groups">
    ${groups.map((names, i) =>
      card(
        i,
        html`<h3>Group ${i + 1}</h3> <span class="badge">${names.length} members</span>`,
        html`<ol class="gg-members">${names.map(name => html`<li>${name}</li>`)}</ol>`,
      ),
    )}
  </div>`;

const seat = (name: string, number: number) =>
  name
    ? html`<td><span class="gg-seat-number">${number}</span> ${name}</td>`
    : html`<td class="gg-empty">Empty</td>`;

export const seatsView = ({ grid, cols }: SeatPlan): TemplateResult =>
  html`<p class="gg-front">FRONT OF CLASSROOM</p>
    <div class="gg-room" role="region" aria-label="Seats" tabindex="0">
      <table class="gg-seats" .style=${`--seats: ${cols}; --rows: ${grid.length}`}>
        ${grid.map((names, row) => html`<tr>${names.map((name, col) => seat(name, row * cols + col + 1))}</tr>`)}
      </table>
    </div>`;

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
