import type { SupabaseClient } from '@supabase/supabase-js';
import { isStorageBlocked } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import { retryImport } from '../core/retry-import';
import { SUPABASE_ANON_KEY, SUPABASE_URL } from '../core/settings';
import { withTimeout } from '../core/with-timeout';

declare module '../core/page' {
  interface PageOperations {
    /** null once it could not be made; absent before anyone needed it */
    supabaseClient?: SupabaseClient | null;
  }
}

const LIMIT_MS = 15_000;
export const NO_SERVICE = 'Authentication service not available. Please refresh and try again.';
export const NO_CONNECTION = 'Network error. Please check your internet connection and try again.';
const IN_TROUBLE = 'The service is not answering properly. Please try again in a few minutes.';
/** What the service says of its limits, which hold for all teachers of a school together, and how long to wait. */
const LIMITS: [message: RegExp, words: string][] = [
  [
    /email rate limit exceeded/i,
    'So many teachers have asked for emails that none can be sent right now. Please try again in an hour.',
  ],
  [
    /request rate limit reached/i,
    'Too many people at your school are doing this at once. Please try again in five minutes.',
  ],
];

/**
 * Gives up after a while and puts trouble into words. A service in trouble has refused nothing: told so by an
 * exception, the client keeps the teacher's session.
 */
async function fetchWithTimeout(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const answer = async () => {
    const response = await fetch(input, init);
    return { response, text: await response.text() };
  };
  const { response, text } = await withTimeout(LIMIT_MS, answer()).catch(() => {
    throw new Error(NO_CONNECTION);
  });
  const isPage = response.headers.get('Content-Type')?.startsWith('text/html');
  if (response.status >= 500 || isPage) throw new Error(IN_TROUBLE);
  const limit = response.status === 429 && LIMITS.find(([message]) => message.test(text));
  if (limit) throw new Error(limit[1]);
  return new Response(text || null, response);
}

async function makeClient(): Promise<SupabaseClient> {
  const { createClient } = await retryImport(() => import('@supabase/supabase-js'), { silent: true });
  return createClient(SUPABASE_URL, SUPABASE_ANON_KEY, {
    auth: {
      autoRefreshToken: true,
      // Where site data is blocked, the client can't have the lock that goes with it.
      persistSession: !isStorageBlocked(),
      // The links of e-mails are read in email-link.ts: the client would leave their tokens in the history.
      detectSessionInUrl: false,
      storageKey: KEYS.hostedSession,
    },
    global: { fetch: fetchWithTimeout },
  });
}

let client: Promise<SupabaseClient | null> | null = null;

/** The one client of the hosted service, fetched when first needed; null while it can't be had. */
export function hostedClient(): Promise<SupabaseClient | null> {
  client ??= makeClient()
    .catch(error => {
      console.warn('⚠️ The hosted service’s client could not be loaded', error);
      client = null;
      return null;
    })
    .then(made => {
      page.supabaseClient = made;
      document.dispatchEvent(new Event('supabase-ready', { bubbles: true }));
      return made;
    });
  return client;
}
