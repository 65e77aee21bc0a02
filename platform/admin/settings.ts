/*
 * Keeps the ads switch and the feature locks, which the administrator changes and every page
 * reads. Both sides go through `adsEnabled` and `featureLocks`, so a change shows in the next
 * request of either.
 */
import { Hono } from 'hono';
import { FEATURES } from '../../src/domain/admin/site-settings';
import { readBody, refuse, text } from '../body';
import type { Records } from '../records';
import { sparedAccounts } from './account';

/**
 * Until the switch is first written there is no stored value, and ads count as on.
 */
const adsEnabled = (records: Records) => records.readSetting('ads_enabled') ?? 'true';

/** A feature has a row while it is locked. */
function featureLocks(records: Records) {
  // The list follows `FEATURES`, not the table: each feature appears once, in that order, and a
  // row with an unknown key is left out.
  const rows = new Map(records.all('SELECT * FROM feature_locks').map(row => [row.feature_key, row]));
  return Object.entries(FEATURES).map(([feature_key, feature_label]) => {
    const { lock_note = null, locked_by = null, locked_at = null } = rows.get(feature_key) ?? {};
    return { feature_key, feature_label, is_locked: rows.has(feature_key), lock_note, locked_by, locked_at };
  });
}

/** What every page may read. The table `settings` also holds secrets, so it is never sent whole. */
export function publicSettings(records: Records): Hono {
  return new Hono().get('/', c => {
    // Who set the lock, and when, stays out of the public answer.
    const locks = featureLocks(records).map(lock => [
      lock.feature_key,
      { locked: lock.is_locked, note: lock.lock_note },
    ]);
    return c.json({ settings: { ads_enabled: adsEnabled(records) }, locks: Object.fromEntries(locks) });
  });
}

export function adminSettings(records: Records): Hono {
  return new Hono()
    .get('/settings', c => c.json({ ads_enabled: adsEnabled(records), ...sparedAccounts() }))
    .post('/settings', async c => {
      const { ads_enabled } = await readBody(c);
      // Just these two strings pass, since the setting is stored and sent as text; a boolean is
      // refused.
      if (ads_enabled !== 'true' && ads_enabled !== 'false')
        refuse(400, '"ads_enabled" must be "true" or "false"');
      records.writeSetting('ads_enabled', ads_enabled);
      return c.json({ success: true });
    })
    .get('/feature-locks', c => c.json({ locks: featureLocks(records) }))
    .post('/feature-locks', async c => {
      const body = await readBody(c);
      const key = text(body.feature_key);
      // `hasOwn` turns away inherited names such as `constructor`.
      if (!Object.hasOwn(FEATURES, key)) refuse(404, `There is no feature "${key}"`);
      if (body.is_locked) {
        // The INSERT names no columns, so these values must keep the order of the table's columns.
        const lock = [key, text(body.lock_note), sparedAccounts().kept_email, new Date().toISOString()];
        records.run('INSERT OR REPLACE INTO feature_locks VALUES (?, ?, ?, ?)', ...lock);
      } else records.run('DELETE FROM feature_locks WHERE feature_key = ?', key);
      // Unlocking a feature that isn't locked deletes nothing and succeeds too.
      return c.json({ success: true });
    });
}
