/*
 * Lists the problem reports and lets an administrator change their status, delete them and look at
 * their screenshots. `allBugReports` holds what was last read; the table is drawn from it, and the
 * changes update it in place. After a deletion, or a status change that failed, the list is read
 * again, because the platform's state may differ from what the page assumes.
 */
import image from 'icon:image';
import xmark from 'icon:xmark';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { unlessGone } from '../../../core/api/unless-gone';
import { type ProblemReport, REPORT_STATUSES, readReports } from '../../../domain/admin/problem-report';
import { formatDateTime } from '../../../domain/basics/format-date-time';
import { eventValue } from '../../../ui/elements';
import { api, isSignedIn, onLogout, postInOrder, toastFailure } from '../api';
import { hideLoading, showLoading, toast } from '../feedback';
import { deleteButton, fillTable } from '../table';

/**
 * The id lets the logout find an open viewer. It hangs on the body, outside the dashboard, so
 * replacing the dashboard would not remove it.
 */
const VIEWER = 'screenshot-viewer';

let allBugReports: ProblemReport[] = [];

onLogout(() => {
  allBugReports = [];
  document.getElementById(VIEWER)?.remove();
});

const pathOf = (id: unknown) => `/bug-reports/${encodeURIComponent(String(id))}`;

function reportRow(report: ProblemReport) {
  const { id, sender, role, description, createdAt, status, screenshot, screenshotMark } = report;
  // `live` compares with what the select shows now, not with what was last drawn. After a failed
  // change the status in the list is unchanged, and without `live` the redraw would leave the
  // refused choice standing.
  return html`
    <tr>
      <td>#${id}</td>
      <td class="words">
        ${sender}
        ${role ? html`<br /><span class="soft small">(${role})</span>` : nothing}
      </td>
      <td class="words description">${description}</td>
      <td class="small date">${formatDateTime(createdAt, '-')}</td>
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
          screenshot || screenshotMark
            ? html`<button class="btn" type="button" aria-label="View the screenshot of report ${id}" @click=${() => viewBugScreenshot(report)}>${image} View</button>`
            : html`<span class="soft">None</span>`
        }
      </td>
      <td>${deleteButton('Delete Report', `#${id}`, () => deleteBugReport(report))}</td>
    </tr>
  `;
}

const renderBugReports = (): void =>
  fillTable('bug-reports-table', allBugReports.map(reportRow), 'No problem reports found');

/**
 * A failure is only logged here and leaves the earlier rows in place; `api` has by then shown the
 * note about unread data.
 */
export async function loadBugReports(): Promise<void> {
  try {
    allBugReports = readReports((await api('/bug-reports')).reports);
    renderBugReports();
  } catch (error) {
    console.error('❌ Failed to load bug reports', error);
  }
}

async function updateBugStatus(id: number, status: string): Promise<void> {
  try {
    // Sent in order, so that of two quick choices the later one is also the last to reach the
    // platform.
    await postInOrder(pathOf(id), { status });
    // The list may have been read anew while the write ran. If the report is no longer in it, the
    // empty object takes the change and nothing happens.
    Object.assign(allBugReports.find(report => report.id === id) ?? {}, { status });
    toast('Status updated');
  } catch (error) {
    toastFailure(error);
    // After a logout the list is empty and the login is showing, so there is nothing to restore.
    if (!isSignedIn()) return;
    // Drawn now: if the write failed on the network, the reload may fail too.
    renderBugReports();
    await loadBugReports();
  }
}

/**
 * Takes the report's `repeats` along: report 12 with repeats 9 and 10 needs three requests, sent
 * one after another. An error that `unlessGone` throws on ends the loop, and the rows after it are
 * not tried.
 */
async function deleteBugReport({ id, repeats }: ProblemReport): Promise<void> {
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

/**
 * Opens the dialog at once with a loading text and then redraws its content through `show`, so the
 * close button is there in every state.
 */
async function viewBugScreenshot({ id, screenshot }: ProblemReport): Promise<void> {
  const viewer = Object.assign(document.createElement('dialog'), { id: VIEWER });
  // Any way of closing, the Escape key included, takes the dialog out of the page, so that viewers
  // don't pile up under one id.
  viewer.onclose = () => viewer.remove();
  viewer.setAttribute('aria-label', `Screenshot of report ${id}`);
  const show = (content: TemplateResult) =>
    render(
      html`${content}<button type="button" aria-label="Close" @click=${() => viewer.close()}>${xmark}</button>`,
      viewer,
    );
  const unreadable = html`<p class="card" role="alert">This screenshot could not be shown.</p>`;
  show(html`<p class="card" role="status">Loading the screenshot…</p>`);
  // `showModal` throws for a dialog that isn't in the document, so this comes first.
  document.body.append(viewer);
  viewer.showModal();
  try {
    // Asks the platform only if the report came without its picture.
    const picture = screenshot ?? (await api(pathOf(id))).report.screenshot_data;
    show(
      html`<img src=${picture} alt="What the sender of report ${id} saw" referrerpolicy="no-referrer"
        @error=${() => show(unreadable)} />`,
    );
  } catch (error) {
    viewer.close();
    toastFailure(error);
  }
}
