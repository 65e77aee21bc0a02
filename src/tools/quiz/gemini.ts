import { GEMINI_BASE, GEMINI_MODEL } from '../../core/settings';
import { redactKeys } from '../../domain/ai';
import type { PromptPart } from '../../domain/tools/quiz-prompt';

/** The most that the service lets a model write. Models count their thinking into it, and fifty items are long. */
const MAX_TOKENS = 65_536;

const BUSY = 'Please try again in a minute';
const TOO_MUCH = 'Please attach fewer files, or ask for fewer items';

/** On refusals that the key is not to blame for. */
const ADVICE: Record<number, string> = {
  413: TOO_MUCH,
  429: 'The free requests of your API key are used up for now: please try again later',
  500: BUSY,
  503: BUSY,
  504: TOO_MUCH,
};

/** Asks the model and answers its text. There is no time-out: fifty items can take minutes. */
export async function generateContent(parts: PromptPart[], key: string): Promise<string> {
  const response = await fetch(`${GEMINI_BASE}/v1beta/models/${GEMINI_MODEL}:generateContent`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', 'x-goog-api-key': key },
    body: JSON.stringify({
      contents: [{ parts }],
      generationConfig: { temperature: 0.7, maxOutputTokens: MAX_TOKENS },
    }),
  }).catch(() => {
    throw new Error(
      'The AI service could not be reached. Please check your internet connection and try again.',
    );
  });
  const reply = await response.json().catch(() => {
    throw new Error(
      `The AI service gave no readable answer (status ${response.status}). ${ADVICE[response.status] ?? BUSY}.`,
    );
  });
  if (reply?.error && response.status === 404) {
    throw new Error(
      `The AI service doesn't offer the model "${GEMINI_MODEL}". Your API key is not the cause: please tell whoever runs this site.`,
    );
  }
  if (reply?.error) {
    const message = redactKeys(String(reply.error.message || 'API Error'), [key]).replace(/\.$/, '');
    const status = /exceeds the (limit|maximum)/i.test(message) ? 413 : response.status;
    // The service has withdrawn them, and a teacher's old key looks as it always did.
    const keyAdvice = key.startsWith('AIza')
      ? 'API keys that begin with "AIza" no longer work: please create a new one'
      : 'Please check your API key and try again';
    throw new Error(`${message}. ${ADVICE[status] ?? keyAdvice}.`);
  }
  // A long reply comes in several parts.
  const replyParts = [reply?.candidates?.[0]?.content?.parts].flat();
  const text = replyParts.map(part => part?.text ?? '').join('');
  if (!text)
    throw new Error(
      'The AI service sent back no quiz. Please try again, ask for fewer items, or word the topic differently.',
    );
  return text;
}
