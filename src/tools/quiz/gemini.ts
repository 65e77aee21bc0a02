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
    throw new Error('The AI service could not be reached (no internet connection?)');
  });
  const reply = await response.json().catch(() => {
    throw new Error(`The AI service gave no readable answer (status ${response.status})`);
  });
  if (reply?.error) throw new Error(redactKeys(String(reply.error.message || 'API Error'), [key]));
  return String(reply?.candidates?.[0]?.content?.parts?.[0]?.text ?? '');
}
