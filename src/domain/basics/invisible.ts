// Not in text.ts, most of which no student needs: a module comes along whole.

/** For comparing: soft hyphens, zero-width characters and direction marks come with copied text, and nobody types them. */
export const withoutInvisible = (text: string): string =>
  text.replace(/[\u00ad\u200b-\u200f\u202a-\u202e\u2060-\u206f\ufeff]/g, '');

/** Copied from a message, a code comes with quotes, and two blanks after it become a full stop on phones. */
export const bareCode = (typed: string): string => typed.replace(/[^\p{L}\p{N}_-]/gu, '') || typed;
