import { HIDDEN_KEY, isQuotaError, QUOTA_WORDS } from './ai';
import { messageOf } from './basics/errors';

export const UNREADABLE_REPLY = "The server's reply could not be read.";

/** A refused request, in the server's own words. One without a reason gets `ownWords`, and its status tells the cause. */
export const refusedRequest = (reason: string, status: number, ownWords = `API error: ${status}`): Error =>
  reason ? new Error(reason) : Object.assign(new Error(ownWords), { status });

/** What a failure's cause can be read from. A server may also quote the status that an AI engine gave it. */
export const statusAndWords = (failure: unknown): string =>
  `${(failure as { status?: number } | null)?.status ?? ''} ${messageOf(failure)}`;

const ADVICE: [cause: RegExp, advice: string][] = [
  [
    QUOTA_WORDS,
    'The quota of this AI engine is used up. Try again later, or choose another engine where there is a choice.',
  ],
  [
    /\b413\b|too (large|long|big)|exceeds the (limit|maximum)/i,
    'Try again with a shorter text or fewer files.',
  ],
  [/\b5[02]4\b|deadline/i, 'The AI took too long: give it less to read, or choose another AI engine.'],
  [/failed to fetch|networkerror|load failed/i, 'Check your internet connection and try again.'],
];

/** Whether a service seems to have refused the key. Some quote it, and it is hidden then. */
export function isKeyRefusal(failure: unknown): boolean {
  const cause = statusAndWords(failure);
  return (
    !QUOTA_WORDS.test(cause) &&
    (cause.includes(HIDDEN_KEY) ||
      /api.?key|invalid authentication|unauthori[sz]ed|forbidden|\b40[13]\b/i.test(cause))
  );
}

export const adviceOn = (failure: unknown): string | undefined =>
  isKeyRefusal(failure)
    ? 'Check your API key, or choose another AI engine.'
    : ADVICE.find(([cause]) => cause.test(statusAndWords(failure)))?.[1];

/** The dialog for used-up quotas also has the only field for Groq's key. */
export const needsQuotaDialog = (failure: unknown, provider: unknown): boolean =>
  isQuotaError(failure) || (provider === 'groq' && isKeyRefusal(failure));

/** Servers and browsers word their failures for programmers, so what a teacher can do follows. */
export function withAdvice(failure: unknown): string {
  const message = messageOf(failure);
  const end = /[.!?]$/.test(message) ? '' : '.';
  const kept = 'What you entered is still here';
  const retry = /try again/i.test(message) ? `${kept}.` : `${kept}: please try again in a minute.`;
  return `${message}${end} ${adviceOn(failure) ?? retry}`;
}
