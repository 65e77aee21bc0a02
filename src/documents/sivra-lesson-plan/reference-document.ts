/*
 * Turns the document a teacher attached into what a plan request carries: a MIME type, the bytes
 * as Base64 and the start of its text. `readDocument` checks the size, encodes the file, then
 * extracts text by file extension. A failed extraction does not stop it: the error goes to
 * `unreadBecause`, which words it, and the document is returned with an empty text. A file that is
 * too large or cannot be encoded makes the promise reject instead.
 */
import { OldWordFileError, pdfPages, wordText } from '../../core/files/file-text';
import { readBase64 } from '../../core/files/read-file';
import { ImportError } from '../../core/retry-import';
import { extensionOf } from '../../domain/documents/reference-files';
import { showExtractStatus } from './status';

/**
 * Keys must match what `extensionOf` returns, dot included, because `readDocument` looks the type
 * up by it.
 */
export const DOCUMENT_TYPES: Record<string, string> = {
  '.pdf': 'application/pdf',
  '.docx': 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  '.doc': 'application/msword',
};

/** 13 million characters of Base64. */
const MAX_BYTES = 9_750_000;
const MAX_TEXT = 14_000;

async function extractPdfText(bytes: ArrayBuffer): Promise<string> {
  const pages = await pdfPages(bytes, 40);
  // The page heads of a scan would pass for its text.
  return pages.some(text => text.trim())
    ? pages.map((text, page) => `Page ${page + 1}:\n${text}`).join('\n\n')
    : '';
}

/**
 * A .doc gives an empty string without an error, so `unreadBecause` has to tell it by its
 * extension.
 */
async function rawText(file: File): Promise<string> {
  const ext = extensionOf(file.name);
  if (ext === '.docx') return wordText(await file.arrayBuffer());
  return ext === '.pdf' ? extractPdfText(await file.arrayBuffer()) : '';
}

/** What the teacher is told of a document without text. */
interface Unread {
  /** in any case */
  warning: string;
  /** above a plan made without it */
  notice: string;
  /** when nothing else is left to plan from */
  refusal: string;
}

function unreadBecause(file: File, error?: unknown): Unread {
  const notice = `⚠️ No text could be read from "${file.name}".`;
  const ext = extensionOf(file.name);
  if (ext === '.doc') {
    return {
      warning:
        "⚠️ Legacy .doc files can't be read as text. Convert to .docx or PDF, or switch engine to My Gemini API.",
      notice: `${notice} Save it as .docx first.`,
      refusal:
        'Workers AI cannot read this .doc file. Convert it to .docx/PDF, type a Learning Competency, or switch to My Gemini API.',
    };
  }
  // A PDF that was opened but gave no text counts as a scan. One whose reading failed goes on to
  // the general wording below.
  if (ext === '.pdf' && !error) {
    return {
      warning:
        '⚠️ No readable text found (likely a scanned/image PDF). Switch to My Gemini API — it reads scanned files visually.',
      notice,
      refusal:
        "Workers AI can't read this scanned file. Type a Learning Competency OR switch the AI Engine to My Gemini API.",
    };
  }
  // These two error classes have messages fit for the teacher, which are quoted as they are. Other
  // errors get a general reason.
  const isExplained = error instanceof ImportError || error instanceof OldWordFileError;
  const reason = isExplained
    ? error.message
    : error
      ? 'It may be empty, damaged or locked with a password.'
      : 'It is empty or holds only pictures, as the Word file of a lesson exemplar does. Attach its PDF instead.';
  const message = `${notice} ${reason}`;
  return { warning: message, notice: message, refusal: message.replace('⚠️ ', '') };
}

export interface WeeklyPlanDocument {
  mimeType: string;
  data: string;
  text: string;
}

/** Reads the attached document for the request, and says what was found in it. The `notice` stands above the plan. */
export async function readDocument(
  file: File,
  imageCount: number,
): Promise<{ document: WeeklyPlanDocument; unread?: Unread; notice?: string }> {
  if (file.size > MAX_BYTES) throw new Error('File is too large. Please upload a document under ~9 MB.');
  // Fails when the file was moved or saved again after it was picked.
  const data = await readBase64(file).catch(cause => {
    throw new Error(`Could not read "${file.name}". Please attach it again`, { cause });
  });
  showExtractStatus('Extracting text from your document...');
  let failure: unknown;
  // The error is kept outside the promise because the empty string alone cannot tell a failed
  // reading from a document without text.
  const extracted = await rawText(file).catch(error => {
    console.warn(`⚠️ No text could be read from "${file.name}"`, error);
    failure = error;
    return '';
  });
  // Runs of three or more whitespace characters become one space, so the single blank line between
  // two pages survives.
  const wholeText = extracted.replace(/\s{3,}/g, ' ').trim();
  const text = wholeText.slice(0, MAX_TEXT);
  const document = { mimeType: DOCUMENT_TYPES[extensionOf(file.name)], data, text };
  if (!text) {
    const unread = unreadBecause(file, failure);
    showExtractStatus(unread.warning, 'warn');
    return { document, unread, notice: unread.notice };
  }
  const images = imageCount ? ` plus ${imageCount} image(s)` : '';
  // The two differ only if `slice` dropped something: a text of exactly 14,000 characters is not
  // cut, one of 14,001 is.
  const isCut = text !== wholeText;
  const howMuch = isCut ? ' This is only the beginning of its text.' : '';
  showExtractStatus(
    `✓ Read ${text.length.toLocaleString()} characters from "${file.name}"${images}. The AI will base the plan on your materials.${howMuch}`,
  );
  return { document, notice: isCut ? `⚠️ Only the beginning of the text in "${file.name}" was read.` : '' };
}
