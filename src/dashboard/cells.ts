import { html, nothing, type TemplateResult } from 'lit-html';
import { deviceSwitch, reportOf, violationCount } from '../domain/attempts/violation-report';
import type { Result } from '../domain/results/result-types';

/** Tells that an attempt has moved to another device. */
export function deviceBadge(result: Result, label: string, explain: (times: string) => string) {
  const { switched, count } = deviceSwitch(result);
  const times = `${count}x`;
  return switched
    ? html`<span class="badge warn" title=${explain(times)}>${label} (${times})</span>`
    : nothing;
}

export function violationsCell(result: Result): TemplateResult {
  const count = violationCount(reportOf(result));
  return html`<td class="violations">${count > 0 ? html`<span class="badge danger">🚨 ${count}</span>` : '✅ None'}</td>`;
}
