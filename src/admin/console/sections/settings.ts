/*
 * Manages the site's settings in the console: the ads switch, the two spared accounts and the
 * feature locks. Each part keeps the last state read or confirmed and draws from it. A change to a
 * lock goes from the button through `openLockModal`, which reads the list again and may ask for
 * confirmation, to `toggleFeatureLock`, which writes it; `keepBusy` blocks that feature's button
 * until this is over.
 */
import lockIcon from 'icon:lock';
import lockOpen from 'icon:lock-open';
import { html } from 'lit-html';
import { DEMO_EMAIL, KEPT_EMAIL } from '../../../core/settings';
import { adsAreOn, type FeatureLock } from '../../../domain/admin/site-settings';
import { formatDateTime } from '../../../domain/basics/format-date-time';
import { rowsIn } from '../../../domain/basics/wire';
import { field, updateElementText } from '../../../ui/elements';
import { api, isSignedIn, onLogout, post, postInOrder, toastFailure } from '../api';
import { toast } from '../feedback';
import { fillTable } from '../table';

/** The accounts that the deletions of many users spare. */
export const spared = { kept: KEPT_EMAIL, demo: DEMO_EMAIL };

let featureLocks: FeatureLock[] = [];
/** The features whose locks are being changed: a second press would undo the first. */
const busyKeys = new Set<string>();
/** What the platform last confirmed; a failed write returns the switch to it. */
let savedAds = true;

onLogout(() => {
  featureLocks = [];
  // Changes the object in place, since other modules may hold a reference to it; a new object
  // would leave them with the old addresses.
  Object.assign(spared, { kept: KEPT_EMAIL, demo: DEMO_EMAIL });
});

/**
 * Also enables the switch, for by now there is a value to show.
 */
function updateAdsSlider(on: boolean): void {
  const toggle = field('ads-toggle');
  toggle.checked = on;
  toggle.disabled = false;
  toggle.closest('label')!.style.color = `var(--${on ? 'ok' : 'danger'})`;
  updateElementText('ads-status-label', on ? 'Ads ON' : 'Ads OFF');
}

export async function loadSettings(): Promise<void> {
  // A failed read becomes null: the switch stays as it was, and the addresses known so far are
  // still written out below.
  const settings = await api('/settings').catch(() => null);
  // After a logout the page shows the login, and `spared` has been reset.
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
  const toggle = field('ads-toggle');
  const on = toggle.checked;
  // Shows the choice before the platform confirms it. If ads were on and switching them off fails,
  // `savedAds` is still true and the last line turns the switch back on.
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

const spinner = html`<span class="spinner" aria-hidden="true"></span>`;

/**
 * A busy button is marked with `aria-disabled`, which doesn't stop clicks, so the handler itself
 * checks `isBusy` before it starts anything.
 */
function lockRow(lock: FeatureLock) {
  const { feature_key, is_locked, lock_note, locked_by, locked_at } = lock;
  const action = is_locked ? 'Unlock' : 'Lock';
  const isBusy = busyKeys.has(feature_key);
  const actionIcon = is_locked ? lockOpen : lockIcon;
  return html`
    <tr>
      <td class="words"><strong>${labelOf(lock)}</strong><br /><span class="soft small">${feature_key}</span></td>
      <td><span class="badge ${is_locked ? 'danger' : 'ok'}">${is_locked ? lockIcon : lockOpen} ${is_locked ? 'Locked' : 'Unlocked'}</span></td>
      <td class="words note">${lock_note || html`<span class="soft">—</span>`}</td>
      <td class="small">${locked_by || '-'}</td>
      <td class="small date">${formatDateTime(locked_at, '-')}</td>
      <td>
        <button class="btn ${is_locked ? 'ok' : 'btn-danger'}" type="button" aria-label="${action} ${labelOf(lock)}"
          aria-disabled=${isBusy} @click=${() => isBusy || keepBusy(feature_key, openLockModal(lock))}>${isBusy ? spinner : actionIcon} ${action}</button>
      </td>
    </tr>
  `;
}

/**
 * The work has already begun when it is passed in: `openLockModal` runs up to its first `await`,
 * the prompt included, before the spinner is drawn.
 */
async function keepBusy(featureKey: string, work: Promise<void>): Promise<void> {
  busyKeys.add(featureKey);
  renderFeatureLocks();
  await work;
  // Released even after a logout, or the button would still be blocked at the next login in the
  // same page.
  busyKeys.delete(featureKey);
  if (isSignedIn()) renderFeatureLocks();
}

const renderFeatureLocks = (): void =>
  fillTable('feature-locks-table', featureLocks.map(lockRow), 'No features found');

const lockOf = (featureKey: string) => featureLocks.find(({ feature_key }) => feature_key === featureKey);

/**
 * Lets a failure through, because `openLockModal` must not go on with an old list.
 * `loadFeatureLocks` is the variant that swallows it and keeps the rows as they are.
 */
async function readFeatureLocks(): Promise<void> {
  featureLocks = rowsIn((await api('/feature-locks')).locks) as FeatureLock[];
  renderFeatureLocks();
}

export const loadFeatureLocks = (): Promise<void> => readFeatureLocks().catch(() => {});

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
  const row = lockOf(featureKey);
  // Who locked it and when is known only to the platform, so both show a dash until the read below
  // fills them.
  if (row) Object.assign(row, { is_locked: lock, lock_note: note, locked_by: null, locked_at: null });
  renderFeatureLocks();
  await loadFeatureLocks();
}

/**
 * Gives undefined if the prompt is cancelled and an empty string if it is confirmed empty; only
 * the first calls the change off.
 */
const askForNote = (lock: FeatureLock) =>
  prompt(
    `Enter a note to show users when they try to access "${labelOf(lock)}":\n\nExample: "This feature is temporarily disabled for maintenance."`,
  )?.trim();

/** `expected` is the only note that a press may do away with unasked. */
function agreesToReplace(lock: FeatureLock, expected: string, question: string): boolean {
  const { is_locked, lock_note, locked_by } = lock;
  // If the list showed the note "Repairs" and the new read brings "Exam week", unlocking needs a
  // confirmation. If it is still "Repairs", or the feature is no longer locked, the press goes
  // through unasked.
  if (!is_locked || (lock_note || '') === expected) return true;
  const who = locked_by ? ` by ${locked_by}` : '';
  const note = lock_note ? `this note:\n\n${lock_note}` : 'no note.';
  return confirm(`"${labelOf(lock)}" has meanwhile been locked${who}, with ${note}\n\n${question}`);
}

/**
 * Decides from the row as it was when the button was pressed, so a press on "Unlock" stays an
 * unlock whatever the new read brings.
 */
async function openLockModal(known: FeatureLock): Promise<void> {
  const isUnlocking = Boolean(known.is_locked);
  // For an unlock this is the note the administrator saw; for a lock, the one just typed.
  // `agreesToReplace` compares it with the note now stored.
  const note = isUnlocking ? (known.lock_note ?? '') : askForNote(known);
  if (note === undefined) return;
  // Another administrator may have locked it since the list was read.
  try {
    // If this fails, nothing is written, since a lock set by somebody else could go unnoticed.
    await readFeatureLocks();
  } catch (error) {
    toastFailure(error);
    return;
  }
  const question = isUnlocking ? 'Unlock it all the same?' : 'Put your note in its place?';
  // A feature that is missing from the new list is judged by the row that was pressed.
  if (!agreesToReplace(lockOf(known.feature_key) ?? known, note, question)) return;
  await toggleFeatureLock(known.feature_key, !isUnlocking, isUnlocking ? null : note);
}
