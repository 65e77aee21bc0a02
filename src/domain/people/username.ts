import { withoutInvisible } from '../basics/invisible';

/**
 * An LRN as its student types it. Lists write its twelve digits in groups, with an apostrophe that keeps it a text, or as
 * a decimal number. Student numbers such as "2026-0001" keep their hyphens, and other usernames stay as they are.
 */
export function tidyUsername(username: string): string {
  const text = withoutInvisible(username).trim();
  const number = text.replace(/^['‘’`]|\.0+$|\s/g, '').replace(/[‐-―]/g, '-');
  if (/^\d+$|^\d{1,3}(,\d{3})+$/.test(number)) return number.replaceAll(',', '');
  const digits = number.replaceAll('-', '');
  if (/^\d{12}$/.test(digits)) return digits;
  return /^\d+$/.test(digits) ? number : text;
}
