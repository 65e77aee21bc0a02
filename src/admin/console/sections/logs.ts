/*
 * Fills the console's two log tables, AI errors and imports. Each loader reads its rows through
 * `loadTable`, turns them into table rows and hands them to `fillTable` with the words for an
 * empty list.
 */
import { html } from 'lit-html';
import { formatDateTime } from '../../../domain/basics/format-date-time';
import { rowsIn, toNumber } from '../../../domain/basics/wire';
import { updateElementText } from '../../../ui/elements';
import { fillTable, loadTable } from '../table';

export async function loadErrors(): Promise<void> {
  const { errorsByTool, recent } = await loadTable('errors-table', '/ai-errors');
  // The day's total is summed over the tools: 2 errors for one and 3 for another give "5 AI
  // error(s) today".
  const count = rowsIn(errorsByTool).reduce((sum, { errors }) => sum + toNumber(errors), 0);
  updateElementText('errors-summary', count ? `${count} AI error(s) today` : 'No AI errors today');
  const rows = rowsIn(recent).map(
    ({ created_at, tool, model, error }) => html`
      <tr>
        <td class="small date">${formatDateTime(created_at, '-')}</td>
        <td>${tool ? html`<span class="badge info">${tool}</span>` : '-'}</td>
        <td>${model || '-'}</td>
        <td class="words description">${String(error ?? '').slice(0, 120)}</td>
      </tr>
    `,
  );
  fillTable('errors-table', rows, 'No errors recorded');
}

export async function loadImports(): Promise<void> {
  const { imports } = await loadTable('imports-table', '/imports');
  // `??` keeps a count of 0 visible, where `||` would show a dash; an empty type does get the
  // dash. Details are cut to 80 characters.
  const rows = rowsIn(imports).map(
    ({ created_at, type, count, teacher_id, details }) => html`
      <tr>
        <td class="small date">${formatDateTime(created_at, '-')}</td>
        <td>${type || '-'}</td>
        <td>${count ?? '-'}</td>
        <td>${teacher_id ?? '-'}</td>
        <td class="words description">${String(details ?? '').slice(0, 80)}</td>
      </tr>
    `,
  );
  fillTable('imports-table', rows, 'No import logs yet');
}
