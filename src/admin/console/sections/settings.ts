import lockIcon from 'icon:lock';
import lockOpen from 'icon:lock-open';
import { html } from 'lit-html';
import { DEMO_EMAIL, KEPT_EMAIL } from '../../../core/settings';
import { adsAreOn, type FeatureLock } from '../../../domain/admin/site-settings';
import { formatDateTime } from '../../../domain/basics/format-date-time';
import { rowsIn } from '../../../domain/basics/wire';
import { updateElementText } from '../../../ui/elements';
import { api, isSignedIn, onLogout, post, postInOrder, toastFailure } from '../api';
import { toast } from '../feedback';
import { fillTable } from '../table';

/** The accounts that the deletions of many users spare. */
export const spared = { kept: KEPT_EMAIL, demo: DEMO_EMAIL };

let featureLocks: FeatureLock[] = [];
/** What the platform last confirmed; a failed write returns the switch to it. */
let savedAds = true;

onLogout(() => {
  featureLocks = [];
  Object.assign(spared, { kept: KEPT_EMAIL, demo: DEMO_EMAIL });
});

const adsToggle = () => document.getElementById('ads-toggle') as HTMLInputElement;

function updateAdsSlider(on: boolean): void {
  adsToggle().checked = on;
  adsToggle().disabled = false;
  adsToggle().closest('label')!.dataset.state = on ? 'on' : 'off';
  updateElementText('ads-status-label', on ? 'Ads ON' : 'Ads OFF');
}

export async function loadSettings(): Promise<void> {
  const settings = await api('/settings').catch(() => null);
  if (!isSignedIn()) return;
  if (settings) {
    savedAds = adsAreOn(settings);
    updateAdsSlider(savedAds);
    Object.assign(spared, {
      kept: settings.kept_email || KEPT_EMAIL,
      demo: settings.demo_email || DEMO_EMAIL,
    });
  }
  updateElementText('kept-email', spared.kept || 'not known');
  updateElementText('demo-email', spared.demo || 'not known');
}

export async function toggleAds(): Promise<void> {
  const toggle = adsToggle();
  const on = toggle.checked;
  updateAdsSlider(on);
  try {
    await postInOrder('/settings', { ads_enabled: String(on) });
    savedAds = on;
    toast(on ? 'Ads turned ON' : 'Ads turned OFF');
  } catch (error) {
    toastFailure(error);
  }
  // After a logout the switch is no longer in the page.
  if (toggle.isConnected) updateAdsSlider(savedAds);
}

const labelOf = ({ feature_label, feature_key }: FeatureLock) => feature_label || feature_key;

function lockRow(lock: FeatureLock) {
  const { feature_key, is_locked, lock_note, locked_by, locked_at } = lock;
  const action = is_locked ? 'Unlock' : 'Lock';
  return html`
    <tr>
      <td class="words"><strong>${labelOf(lock)}</strong><br /><span class="soft small">${feature_key}</span></td>
      <td><span class="badge ${is_locked ? 'danger' : 'ok'}">${is_locked ? lockIcon : lockOpen} ${is_locked ? 'Locked' : 'Unlocked'}</span></td>
      <td class="words note">${lock_note || html`<span class="soft">—</span>`}</td>
      <td class="small">${locked_by || '-'}</td>
      <td class="small date">${formatDateTime(locked_at, '-')}</td>
      <td>
        <button class="btn ${is_locked ? 'ok' : 'btn-danger'}" type="button" aria-label="${action} ${labelOf(lock)}"
          @click=${() => openLockModal(feature_key)}>${is_locked ? lockOpen : lockIcon} ${action}</button>
      </td>
    </tr>
  `;
}

const renderFeatureLocks = (): void =>
  fillTable('feature-locks-table', featureLocks.map(lockRow), 'No features found');

export async function loadFeatureLocks(): Promise<void> {
  const reply = await api('/feature-locks').catch(() => null);
  if (!reply) return;
  featureLocks = rowsIn(reply.locks) as FeatureLock[];
  renderFeatureLocks();
}

async function toggleFeatureLock(featureKey: string, lock: boolean, note: string | null): Promise<void> {
  try {
    await post('/feature-locks', { feature_key: featureKey, is_locked: lock, lock_note: note });
  } catch (error) {
    toastFailure(error);
    // Only the reply may have been lost, and the feature be locked.
    if (isSignedIn()) await loadFeatureLocks();
    return;
  }
  toast(lock ? 'Feature locked' : 'Feature unlocked');
  // Should the next read fail, the row must not contradict the toast.
  const row = featureLocks.find(({ feature_key }) => feature_key === featureKey);
  if (row) Object.assign(row, { is_locked: lock, lock_note: note, locked_by: null, locked_at: null });
  renderFeatureLocks();
  await loadFeatureLocks();
}

async function openLockModal(featureKey: string): Promise<void> {
  const lock = featureLocks.find(({ feature_key }) => feature_key === featureKey);
  if (!lock) return;
  if (lock.is_locked) return toggleFeatureLock(featureKey, false, null);
  const note = prompt(
    `Enter a note to show users when they try to access "${labelOf(lock)}":\n\nExample: "This feature is temporarily disabled for maintenance."`,
  );
  if (note !== null) await toggleFeatureLock(featureKey, true, note.trim());
}
