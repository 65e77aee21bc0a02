import { html, nothing, type TemplateResult } from 'lit-html';
import { violationCount } from '../domain/results/result-row';
import type { Result } from '../domain/results/result-types';

/** Tells that an attempt has moved to another device. */
export function deviceBadge(
  { deviceSwitchCount }: Result,
  label: string,
  explain: (times: string) => string,
) {
  const times = `${deviceSwitchCount}x`;
  return deviceSwitchCount
    ? html`<span class="badge warn" title=${explain(times)}>${label} (${times})</span>`
    : nothing;
}

export function violationsText(result: Result): string {
  const count = violationCount(result);
  return count ? `🚨 ${count}` : '✅ None';
}

export function violationsBadge(result: Result): TemplateResult | string {
  const text = violationsText(result);
  return text.startsWith('🚨') ? html`<span class="badge danger">${text}</span>` : text;
}
