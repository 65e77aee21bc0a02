import { HIDDEN_KEY, isQuotaError, QUOTA_WORDS } from './ai';
import { messageOf } from './basics/errors';

export const UNREADABLE_REPLY = "The server's reply could not be read.";

const ADVICE: [failure: RegExp, advice: string][] = [
  [QUOTA_WORDS, 'The quota of this AI engine is used up: choose another engine, or try again later.'],
  [
    /\b413\b|too (large|long|big)|exceeds the (limit|maximum)/i,
    'Try again with a shorter text or fewer files.',
  ],
  [/\b5[02]4\b|deadline/i, 'The AI took too long: give it less to read, or choose another AI engine.'],
  [/failed to fetch|networkerror|load failed/i, 'Check your internet connection and try again.'],
];

/** Whether a service seems to have refused the key. Some quote it, and it is hidden then. */
export const isKeyRefusal = (message: string): boolean =>
  !QUOTA_WORDS.test(message) &&
  (message.includes(HIDDEN_KEY) || /api.?key|unauthori[sz]ed|forbidden|\b40[13]\b/i.test(message));

export const adviceOn = (message: string): string | undefined =>
  isKeyRefusal(message)
    ? 'Check your API key, or choose another AI engine.'
    : ADVICE.find(([failure]) => failure.test(message))?.[1];

/** The dialog for used-up quotas also has the only field for Groq's key. */
export const needsQuotaDialog = (failure: unknown, provider: unknown): boolean =>
  isQuotaError(failure) || (provider === 'groq' && isKeyRefusal(messageOf(failure)));

/** Servers and browsers word their failures for programmers, so what a teacher can do follows. */
export function withAdvice(message: string): string {
  const end = /[.!?]$/.test(message) ? '' : '.';
  const kept = 'What you entered is still here';
  const retry = /try again/i.test(message) ? `${kept}.` : `${kept}: please try again in a minute.`;
  return `${message}${end} ${adviceOn(message) ?? retry}`;
}
