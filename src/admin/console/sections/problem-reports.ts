import image from 'icon:image';
import xmark from 'icon:xmark';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { unlessGone } from '../../../core/api/unless-gone';
import { REPORT_STATUSES, reportStatusOf } from '../../../domain/admin/report-status';
import { formatDateTime } from '../../../domain/basics/format-date-time';
import { fromJson, isMap, type Row, rowsIn } from '../../../domain/basics/wire';
import { eventValue } from '../../../ui/elements';
import { api, isSignedIn, onLogout, postInOrder, toastFailure } from '../api';
import { hideLoading, showLoading, toast } from '../feedback';
import { deleteButton, fillTable } from '../table';

const VIEWER = 'screenshot-viewer';

let allBugReports: Row[] = [];

onLogout(() => {
  allBugReports = [];
  document.getElementById(VIEWER)?.remove();
});

const screenshotOf = ({ screenshot_data, screenshot_url, screenshot }: Row) =>
  screenshot_data || screenshot_url || screenshot;
const pathOf = (id: unknown) => `/bug-reports/${encodeURIComponent(String(id))}`;

function reportRow(report: Row) {
  const { id, user_name, session_user, user_identifier, user_role, description, created_at } = report;
  const status = reportStatusOf(report.status);
  const screenshot = screenshotOf(report);
  return html`
    <tr>
      <td>#${id}</td>
      <td class="words">
        ${user_name || session_user || user_identifier || 'Anonymous'}
        ${user_role ? html`<br /><span class="soft small">(${user_role})</span>` : nothing}
      </td>
      <td class="words description">${description}</td>
      <td class="small date">${formatDateTime(created_at, '-')}</td>
      <td>
        <select class="input" aria-label="Status of report ${id}"
          @change=${(event: Event) => updateBugStatus(id, eventValue(event))}>
          ${Object.entries(REPORT_STATUSES).map(
            ([value, label]) =>
              html`<option value=${value} .selected=${live(value === status)}>${label}</option>`,
          )}
        </select>
      </td>
      <td>
        ${
          screenshot
            ? html`<button class="btn" type="button" aria-label="View the screenshot of report ${id}" @click=${() => viewBugScreenshot(id, screenshot)}>${image} View</button>`
            : html`<span class="soft">None</span>`
        }
      </td>
      <td>${deleteButton('Delete Report', `#${id}`, () => deleteBugReport(report))}</td>
    </tr>
  `;
}

const renderBugReports = (): void =>
  fillTable('bug-reports-table', allBugReports.map(reportRow), 'No problem reports found');

/** Who gets no reply sends a report again, and it arrives twice. The first row of the list then stands for all. */
function withoutRepeats(rows: Row[]): Row[] {
  const reports = new Map<unknown, Row>();
  for (const row of rows) {
    const metadata = fromJson(row.metadata);
    const reportId = isMap(metadata) && metadata.reportId;
    // What was written anew before the second press is a report of its own.
    const content = reportId ? JSON.stringify([reportId, row.description, screenshotOf(row)]) : row;
    const shown = reports.get(content);
    if (shown) shown.repeats.push(row.id);
    else reports.set(content, { ...row, repeats: [] });
  }
  return [...reports.values()];
}

export async function loadBugReports(): Promise<void> {
  try {
    allBugReports = withoutRepeats(rowsIn((await api('/bug-reports')).reports));
    renderBugReports();
  } catch (error) {
    console.error('❌ Failed to load bug reports', error);
  }
}

async function updateBugStatus(id: number, status: string): Promise<void> {
  try {
    await postInOrder(pathOf(id), { status });
    Object.assign(allBugReports.find(report => report.id === id) ?? {}, { status });
    toast('Status updated');
  } catch (error) {
    toastFailure(error);
    if (!isSignedIn()) return;
    // Drawn now: if the write failed on the network, the reload may fail too.
    renderBugReports();
    await loadBugReports();
  }
}

async function deleteBugReport({ id, repeats }: Row): Promise<void> {
  if (!confirm(`Delete this report?\n\nReport #${id} and its screenshot will be gone for good.`)) return;
  showLoading();
  try {
    for (const row of [id, ...repeats]) {
      await api(pathOf(row), { method: 'DELETE' }).catch(unlessGone);
    }
    toast('Report deleted');
    allBugReports = allBugReports.filter(report => report.id !== id);
    renderBugReports();
  } catch (error) {
    toastFailure(error);
  }
  hideLoading();
  // After a failure too: the deletion may have happened and only its reply been lost.
  if (isSignedIn()) await loadBugReports();
}

function viewBugScreenshot(id: number, screenshot: string): void {
  const viewer = Object.assign(document.createElement('dialog'), { id: VIEWER });
  viewer.onclose = () => viewer.remove();
  viewer.setAttribute('aria-label', `Screenshot of report ${id}`);
  const show = (content: TemplateResult) =>
    render(
      html`${content}<button type="button" aria-label="Close" @click=${() => viewer.close()}>${xmark}</button>`,
      viewer,
    );
  const unreadable = html`<p class="card" role="alert">This screenshot could not be shown.</p>`;
  show(
    html`<img src=${screenshot} alt="What the sender of report ${id} saw" referrerpolicy="no-referrer"
      @error=${() => show(unreadable)} />`,
  );
  document.body.append(viewer);
  viewer.showModal();
}
