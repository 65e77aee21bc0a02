import { Hono } from 'hono';

/** The ads switch and the feature locks, as every page may read them. The landing page times a HEAD of it. */
export const publicSettings = (): Hono =>
  new Hono().get('/', c => c.json({ settings: { ads_enabled: 'true' }, locks: {} }));
