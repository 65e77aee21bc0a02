import { html, nothing, type TemplateResult } from 'lit-html';
import { violationCount } from '../domain/results/result-row';
import type { Result } from '../domain/results/result-types';

/** "Switched Device (2x)"; empty for an attempt that has stayed on its device. */
export const deviceText = ({ deviceSwitchCount }: Result, label: string): string =>
  deviceSwitchCount ? `${label} (${deviceSwitchCount}x)` : '';

/** Tells that an attempt has moved to another device. */
export function deviceBadge(result: Result, label: string, explain: (times: string) => string) {
  const text = deviceText(result, label);
  return text
    ? html`<span class="badge warn" title=${explain(`${result.deviceSwitchCount}x`)}>${text}</span>`
    : nothing;
}

export function violationsText(result: Result): string {
  const count = violationCount(result);
  return count ? `🚨 ${count}` : '✅ None';
}

export function violationsBadge(result: Result): TemplateResult | string {
  const text = violationsText(result);
  return violationCount(result) ? html`<span class="badge danger">${text}</span>` : text;
}
