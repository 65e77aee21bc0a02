import { GEMINI_BASE } from '../../core/settings';
import { redactKeys } from '../../domain/ai';
import type { PromptPart } from '../../domain/tools/quiz-prompt';

/** Asks the model and answers its text. There is no time-out: fifty items can take minutes. */
export async function generateContent(parts: PromptPart[], key: string): Promise<string> {
  // This address holds the teacher's key: never log it.
  const address = `${GEMINI_BASE}/v1beta/models/gemini-2.0-flash:generateContent?key=${encodeURIComponent(key)}`;
  const response = await fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({
      contents: [{ parts }],
      generationConfig: { temperature: 0.7, maxOutputTokens: 16000 },
    }),
  }).catch(() => {
    throw new Error(
      'The AI service could not be reached. Please check your internet connection and try again.',
    );
  });
  const reply = await response.json().catch(() => {
    throw new Error(
      `The AI service gave no readable answer (status ${response.status}). Please try again in a minute.`,
    );
  });
  if (reply?.error) {
    const message = redactKeys(String(reply.error.message || 'API Error'), [key]).replace(/\.$/, '');
    throw new Error(`${message}. Please check your API key and try again.`);
  }
  // A long reply comes in several parts.
  const written = [reply?.candidates?.[0]?.content?.parts].flat();
  const text = written.map(part => part?.text ?? '').join('');
  if (!text)
    throw new Error('The AI service sent back no quiz. Please try again, or word the topic differently.');
  return text;
}
