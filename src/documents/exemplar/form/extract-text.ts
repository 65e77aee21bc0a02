/*
 * Turns an uploaded document into plain text, choosing the reader by the file's extension. Word,
 * PDF and ZIP go through parsers whose loading failures get a message of their own, while other
 * failures pass through unchanged. An archive is read entry by entry, with its own shorter list of
 * text types and a lower page limit for each PDF.
 */
import {
  type ArchiveEntry,
  archiveEntries,
  pdfPages,
  plainText,
  wordText,
} from '../../../core/files/file-text';
import { ImportError, importFailure } from '../../../core/retry-import';
import { extensionOf } from '../../../domain/documents/reference-files';

/** A file's parser is fetched when it is first needed. Where it didn't come, says which one that was. */
async function explainMissingParser<T>(kind: string, reading: Promise<T>): Promise<T> {
  try {
    // Without this `await` the rejection would leave the function before the `catch` could see it.
    return await reading;
  } catch (error) {
    if (error instanceof ImportError)
      throw new Error(importFailure(error, `${kind} parser is loading. Please retry in a few moments.`));
    throw error;
  }
}

const readWord = (bytes: ArrayBuffer) => explainMissingParser('Word document', wordText(bytes));
/**
 * Blank pages stay in the array as empty strings, so an index still tells the page number.
 */
const readPdf = async (bytes: ArrayBuffer, limit: number) =>
  (await explainMissingParser('PDF', pdfPages(bytes, limit))).map(page => page.trim());

async function entryText(entry: ArchiveEntry): Promise<string> {
  const ext = extensionOf(entry.path);
  if (['.txt', '.md', '.csv', '.json'].includes(ext)) return entry.text();
  if (ext === '.docx' || ext === '.doc') return readWord(await entry.bytes());
  if (ext === '.pdf') return (await readPdf(await entry.bytes(), 20)).filter(Boolean).join('\n');
  // An entry of another type gives no text, and `archiveText` then leaves it out without an error.
  return '';
}

async function archiveText(bytes: ArrayBuffer): Promise<string> {
  const entries = (await explainMissingParser('ZIP archive', archiveEntries(bytes))).filter(
    ({ path }) => !path.startsWith('__MACOSX') && !path.startsWith('.'),
  );
  if (!entries.length) throw new Error('ZIP archive is empty or contains no supported documents.');
  const texts: string[] = [];
  // An entry that throws fails the whole archive, even when earlier entries were read well.
  for (const entry of entries) {
    const text = (await entryText(entry)).trim();
    if (text) texts.push(`=== File: ${entry.path} ===\n${text}`);
  }
  return texts.join('\n\n');
}

/** The plain text of one document. A failure's message is for the teacher. */
export async function extractTextFromFile(file: File, ext: string): Promise<string> {
  if (['.txt', '.md', '.csv', '.text', '.json', '.rtf'].includes(ext))
    return plainText(await file.arrayBuffer());
  if (ext === '.docx') return readWord(await file.arrayBuffer());
  if (ext === '.zip') return archiveText(await file.arrayBuffer());
  if (ext === '.pdf') {
    const pages = await readPdf(await file.arrayBuffer(), 40);
    // The number is taken before blank pages drop out: `['', 'P2']` becomes `[Page 2]` followed by
    // P2.
    return pages.flatMap((text, page) => (text ? `[Page ${page + 1}]\n${text}` : [])).join('\n\n');
  }
  throw new Error(
    ext === '.doc'
      ? 'Legacy .doc files cannot be read in the browser. Please open the file in Word and re-save it as .docx, then upload again.'
      : `Unsupported file type: ${ext}. Please upload a PDF, DOCX, ZIP, or TXT file.`,
  );
}
