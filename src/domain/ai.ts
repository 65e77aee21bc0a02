/** An engine choice, as it is stored and sent in the `provider` field. The tools grew their own names for one engine. */
export type AiProviderId =
  | 'workers'
  | 'workers-ai'
  | 'cloudflare'
  | 'google-default'
  | 'google-user'
  | 'google'
  | 'google-custom'
  | 'gemini'
  | 'groq';

export const isWorkersEngine = (id: unknown): boolean =>
  id === 'workers' || id === 'workers-ai' || id === 'cloudflare';

export const QUOTA_WORDS = /quota|429|resource_exhausted|rate limit|daily free allocation|limit reached/i;

/** Whether a failure (an error, a reply or a text) reads as a used-up quota or a rate limit. */
export function isQuotaError(failure: unknown): boolean {
  if (!failure) return false;
  const { message, error, status } = failure as { message?: unknown; error?: unknown; status?: unknown };
  return (
    status === 429 || QUOTA_WORDS.test(typeof failure === 'string' ? failure : String(message || error || ''))
  );
}

/** Anything shorter is a typing slip, and hiding it would garble ordinary words. */
const SHORTEST_KEY = 8;

export const HIDDEN_KEY = '[key hidden]';

/** A service may quote the key that it refused. */
export const redactKeys = (text: string, keys: string[]): string =>
  keys.reduce((rest, key) => (key.length < SHORTEST_KEY ? rest : rest.split(key).join(HIDDEN_KEY)), text);

/** What a tool hands to the quota dialog. The teacher's choice runs its handler, and `onRetry` 200 ms later. */
export interface QuotaHandlers {
  toolName?: string;
  /** the engine that was asked, and its answer */
  provider?: unknown;
  failure?: unknown;
  onUseWorkers?(): unknown;
  onUseGroq?(key: string): unknown;
  onKeyUpdated?(key: string): unknown;
  onRetry?(): unknown;
}
