/** The lines that are not blank, trimmed. */
export const nonBlankLines = (text: string): string[] =>
  text
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean);

/** Text as a part of a file's name that every system accepts. */
export const fileNamePart = (text: string): string => text.replace(/[^A-Za-z0-9]/gu, '_');
