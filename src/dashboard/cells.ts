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

export function violationsText(result: Result): string {
  const count = violationCount(reportOf(result));
  return count ? `🚨 ${count}` : '✅ None';
}

export function violationsBadge(result: Result): TemplateResult | string {
  const text = violationsText(result);
  return text.startsWith('🚨') ? html`<span class="badge danger">${text}</span>` : text;
}
