/*
 * Draws the weekly plan as a table six columns wide. matrixRows turns the plan and its details
 * into typed rows, cells picks the markup for each kind, and drawRows renders them into the table
 * body. It reads the shared state and the form on each call, so callers pass nothing and simply
 * call it again after a change.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { byId, setShown } from '../../ui/elements';
import { withBreaks } from '../../ui/with-breaks';
import { getProvider } from '../elements';
import {
  AFTER_THE_LESSON,
  isShort,
  type MatrixRow,
  matrixRows,
  type SessionForm,
  type Signature,
} from './rows';
import { formData, planDetails, state } from './state';

const EMPTY = html`<em class="matrix-empty">—</em>`;

const labelCell = ({ label, hint }: { label: string; hint?: string }) =>
  html`<th class="matrix-label" scope="row"><strong>${label}</strong>${hint ? html`<span class="matrix-hint">${hint}</span>` : nothing}</th>`;

function fmtContent(entry: string): unknown {
  // "Session 2: Read the map" gives the lead "Session 2:" and the rest "Read the map". The s flag
  // lets the rest run over several lines. Without a match the whole entry is shown as it is.
  const [, lead, rest] = /^(Session\s*\d+[:.]?) *(.*)$/is.exec(entry) ?? [];
  return lead ? html`<strong class="matrix-accent">${lead}</strong> ${withBreaks(rest)}` : withBreaks(entry);
}

function questionLine(line: string, position: number): TemplateResult {
  // Each part of the pattern is optional, so it matches any line, even an empty one. "1. What is
  // heat?" has the number "1.", and "B) Ice" the letter "B)". In "3.5 kg of rice" the digit after
  // the point rules out a question number, so the text stays whole.
  const [, number, letter, text] = /^(?:(\d+\.)(?!\d)|([A-D]\)))?\s*(.*)$/s.exec(line)!;
  // A number brings a line break of its own, which leaves a blank line above each later question,
  // while the choices follow closely.
  const lead = number
    ? html`<br /><strong class="matrix-accent">${number}</strong> `
    : letter && html`<strong>${letter}</strong> `;
  return html`${position ? html`<br />` : nothing}${lead}${text}`;
}

function sessionCell(entry: string, form: SessionForm, session: number): TemplateResult {
  // A flow cell stays blank when its entry is empty; the other forms show a dash.
  if (form === 'flow') return html`<td class="matrix-flow">${withBreaks(entry)}</td>`;
  const isEmpty = !entry.trim();
  if (form === 'plain') return html`<td>${isEmpty ? EMPTY : withBreaks(entry)}</td>`;
  if (form === 'question') return html`<td>${isEmpty ? EMPTY : entry.split('\n').map(questionLine)}</td>`;
  return html`<td><span class="matrix-tag">SESSION ${session}</span>${isEmpty ? EMPTY : fmtContent(entry)}</td>`;
}

const PARAGRAPHS = {
  declaration: (text: unknown) => html`<td colspan="5" class="matrix-justified">${text}</td>`,
  competency: (text: unknown) => html`<td colspan="5"><strong>${text}</strong></td>`,
  context: (text: unknown) => html`<td colspan="5" class="matrix-justified"><em>${text}</em></td>`,
};

const reflectionCell = (prompt: string) =>
  html`<td><em class="matrix-hint">${AFTER_THE_LESSON}</em><strong>Reflection Prompt:</strong> ${prompt}</td>`;

const signatureCell = ({ caption, name, role }: Signature) => html`
  <td colspan="3">
    <strong>${caption}</strong><br /><br /><br />
    <div class="matrix-signature"><strong>${name || '\u00a0'}</strong><span class="matrix-hint">${role}</span></div>
  </td>`;

/**
 * The cells of a row have to add up to six columns: a label and a span of five, a label and five
 * sessions, or two signatures of three each. Session names come without a label cell, so they must
 * fill the row themselves.
 */
function cells(row: MatrixRow): unknown {
  switch (row.kind) {
    case 'heading':
      return html`<td colspan="6" class="matrix-grey">${row.text}</td>`;
    case 'detail':
      return html`${labelCell(row)}<td colspan="5">${withBreaks(row.text)}</td>`;
    case 'session-names':
      return row.names.map(name => html`<td class="matrix-grey">${name}</td>`);
    case 'references':
      return html`${labelCell(row)}<td colspan="5"><ul>${row.entries.map(entry => html`<li>${withBreaks(entry)}</li>`)}</ul></td>`;
    case 'paragraph':
      return [labelCell(row), PARAGRAPHS[row.look](withBreaks(row.text))];
    case 'banner':
      // Only the first full stop is removed for the narrow cell: "II. Content" becomes "II
      // Content" there and stays whole beside it.
      return html`
        <th class="matrix-banner" scope="row">${row.title.replace('.', '')}</th>
        <td colspan="5" class="matrix-description"><strong class="matrix-accent">${row.title}</strong> <em>${row.description}</em></td>`;
    case 'sessions':
      return [labelCell(row), row.entries.map((entry, index) => sessionCell(entry, row.form, index + 1))];
    case 'reflections':
      return [labelCell(row), row.prompts.map(reflectionCell)];
    case 'signatures':
      return row.signatures.map(signatureCell);
  }
}

/** Draws the plan with its details as they are now, which is how the Word file has them. */
export function drawRows(): void {
  // Typing in the form or attaching a document calls this before there is any plan.
  if (!state.generatedData) return;
  const details = planDetails();
  // Comparing as JSON works only while both objects list their fields in the same order.
  setShown('other-lesson', JSON.stringify(details) !== JSON.stringify(formData()));
  const rows = matrixRows(state.generatedData, details);
  render(
    rows.map(
      row =>
        html`<tr class="matrix-row-${row.kind} ${isShort(row) ? 'matrix-row-short' : ''}">${cells(row)}</tr>`,
    ),
    byId('matrix-body'),
  );
}

export function renderMatrix(): void {
  drawRows();
  // The badge is set here and not in drawRows, so typing in the details doesn't change it when
  // another provider has been selected since.
  byId('provider-badge').textContent = getProvider() === 'gemini' ? 'Google Gemini' : 'Workers AI';
}
