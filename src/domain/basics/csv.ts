/** One field of a CSV line. Spreadsheet programs run a text that begins like a formula; an apostrophe stops them. */
export function csvField(value: unknown): string {
  const text = String(value ?? '');
  const safe = typeof value === 'string' && /^[=+\-@\t\r]/.test(text) ? `'${text}` : text;
  return `"${safe.replaceAll('"', '""')}"`;
}
