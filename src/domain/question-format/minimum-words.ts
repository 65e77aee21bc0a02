/** The word count that an essay question asks for, such as "(Minimum 150 words)". */
export function minimumWords(question: string): number | null {
  const found = /min(?:imum)?\s*(?:of\s*)?(\d+)\s*words?/i.exec(question) ?? /(\d+)\s*words?/i.exec(question);
  return found && Number(found[1]);
}
