/*
 * Shows the monitor's three banners: a success one as watching begins, a warning for a counted
 * violation and an error at the limit.
 */
import shield from 'icon:shield-halved';
import warning from 'icon:triangle-exclamation';
import { html } from 'lit-html';
import { MAX_VIOLATIONS } from '../../domain/attempts/max-violations';
import { showBanner } from '../../ui/messages';

export function showActivationNotice(): void {
  showBanner(
    html`<strong>${shield} Anti-Cheat System Activated</strong><br /><span class="small"
        >Tab switching and screenshots are monitored</span
      >`,
    'success',
    3000,
  );
}

/**
 * `remaining` comes already reduced by this violation and held at zero: the one that reaches the
 * limit reads "0 violations remaining" before the limit banner follows.
 */
export function showViolationWarning(type: string, remaining: number): void {
  showBanner(
    html`<strong>${warning} VIOLATION DETECTED: ${type}</strong><br /><span class="small"
        >${remaining} violations remaining before auto-submit</span
      >`,
    'warning',
    4000,
  );
}

export function showLimitReached(): void {
  showBanner(
    html`${warning} Maximum Violations Reached (${MAX_VIOLATIONS}/${MAX_VIOLATIONS})! Submitting assessment and transferring to Results...`,
    'error',
    3500,
  );
}
