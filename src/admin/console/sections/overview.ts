/*
 * Draws the console's figures: the totals, two lists of counts and a bar chart of daily activity.
 * `loadStats` and `loadAnalytics` each make one request and write the reply straight into the
 * page, so nothing is kept between loads.
 */
import { html, render } from 'lit-html';
import { listFromJson, rowsIn, toNumber } from '../../../domain/basics/wire';
import { byId, updateElementText } from '../../../ui/elements';
import { api } from '../api';

export async function loadStats(): Promise<void> {
  const stats = await api('/stats');
  // Each name is both the field of the reply and the end of the element's id: `teachers` goes to
  // `stat-teachers`. A missing figure shows as 0.
  for (const name of ['teachers', 'students', 'lessons', 'results'])
    updateElementText(`stat-${name}`, stats[name] ?? 0);
}

/**
 * `label` is the name of the field that holds each row's caption, and `c` holds its count.
 */
function drawCounts(id: string, list: unknown, label: string): void {
  const items = rowsIn(list).map(
    row =>
      html`<li class="row nowrap apart small"><span>${row[label] || 'unknown'}</span> <strong>${row.c}</strong></li>`,
  );
  render(items.length ? items : html`<li class="soft small">No data</li>`, byId(id));
}

/** From the bottom of a column up. */
const SERIES = { teachers: 'Teachers', students: 'Students', results: 'Results', aiUsage: 'AI neurons' };

function renderBarChart(analytics: Record<string, unknown>): void {
  // The lists run parallel: position 0 of each series belongs to the first label. The labels alone
  // decide how many columns there are.
  const days = listFromJson(analytics.labels).map((date, day) => ({
    label: String(date),
    bars: Object.entries(SERIES).map(([key, name]) => ({
      key,
      name,
      value: toNumber(listFromJson(analytics[key])[day]),
    })),
  }));
  // All series share one scale, so their bars can be compared. With a maximum of 40, a value of 10
  // is 25% high. The 1 prevents a division by zero when every value is 0.
  const max = Math.max(1, ...days.flatMap(({ bars }) => bars.map(({ value }) => value)));
  const columns = days.map(
    ({ label, bars }) => html`
      <div class="bar-group" role="img" aria-label="${label}: ${bars.map(({ name, value }) => `${name} ${value}`).join(', ')}">
        <div class="bar-stack">
          ${bars.map(
            ({ key, name, value }) =>
              html`<div class="bar series-${key}" title="${name}: ${value} (${label})" .style=${`height: ${(value / max) * 100}%`}></div>`,
          )}
        </div>
        <span class="soft">${label.slice(5)}</span>
      </div>
    `,
  );
  const chart = byId('activity-chart');
  render(columns, chart);
  // Where not all days fit, the latest matter most.
  chart.scrollLeft = chart.scrollWidth;
}

export async function loadAnalytics(): Promise<void> {
  const analytics = await api('/analytics');
  updateElementText('stat-total-lessons', analytics.totalLessons ?? 0);
  updateElementText('stat-total-results', analytics.totalResults ?? 0);
  // A dash and not 0, which would read as a real average.
  updateElementText('stat-avg-score', analytics.averageScore ?? '-');
  drawCounts('status-breakdown', analytics.statusBreakdown, 'status');
  drawCounts('assessment-types', analytics.assessmentTypes, 'assessment_type');
  renderBarChart(analytics);
}
