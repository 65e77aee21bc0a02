import { getGroqKey } from '../../core/device/ai-keys';
import { retryImport } from '../../core/retry-import';
import { isMap } from '../../domain/basics/wire';
import { state } from '../state';

const GOOGLE_USER_VARIANTS = ['google-user', 'google'];

export const usesOwnGeminiKey = (provider: string): boolean => GOOGLE_USER_VARIANTS.includes(provider);

/** Each of the teacher's keys goes only to the engine that needs it. */
export const engineFields = (provider = state.aiProvider) => ({
  provider,
  apiKey: usesOwnGeminiKey(provider) ? state.geminiApiKey : undefined,
  groqApiKey: provider === 'groq' ? state.unstoredGroqKey || getGroqKey() : undefined,
});

export const workersFields = () => ({
  workersAccountId: state.workersAccountId,
  workersApiToken: state.workersApiToken,
});

/** A reply that is no record counts as an empty one. */
export async function askServer(endpoint: string, body: object, limitMs: number) {
  const { askAi } = await retryImport(() => import('../../core/api/ai-request'), { silent: true });
  const { ok, status, reply } = await askAi(endpoint, body, limitMs);
  const record: Record<string, unknown> = isMap(reply) ? reply : {};
  return { ok, status, reply: record };
}
