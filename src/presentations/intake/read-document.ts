/*
 * Reads a chosen document into plain text and puts it in state as the plan. processFile starts the
 * loading state, readText picks a reader by the file's extension, and failures become messages for
 * the user. Success switches the form to the document's text; failure switches it to manual entry
 * and leaves earlier extracted text in state.
 */
import { OldWordFileError, pdfPages, plainText, wordText } from '../../core/files/file-text';
import { ImportError, importFailure } from '../../core/retry-import';
import { messageOf } from '../../domain/basics/errors';
import { render, showFailure, state } from '../state';
import { startLoading, updateLoadingStageIfVisible } from './loading';

interface Reader {
  stage: string;
  /** a blank text when the document holds none */
  read(file: File): Promise<string>;
  whenBlank: string;
  whenNotLoaded?: string;
}

const PDF: Reader = {
  stage: 'Extracting text content from PDF pages...',
  async read(file) {
    const pages = await pdfPages(await file.arrayBuffer());
    // The bare pages are tested first, since the headings would make even a blank document look
    // filled: two blank pages give an empty string here, not "--- Page 1 ---".
    return (
      pages.join('').trim() && pages.map((text, index) => `\n--- Page ${index + 1} ---\n${text}`).join('')
    );
  },
  whenBlank:
    'We could not find any readable text blocks. Scanned PDFs are not supported. Try pasting manually!',
  whenNotLoaded: 'PDF parser engine is compiling. Please re-upload in a few moments.',
};

const WORD: Reader = {
  stage: 'Extracting content from Word Document...',
  read: async file => wordText(await file.arrayBuffer(), file.name),
  whenBlank: 'We found no text layout inside this document.',
  whenNotLoaded: 'Word file reader is loading. Please re-upload in a few moments.',
};

const PLAIN: Reader = {
  stage: 'Reading raw plaintext file...',
  read: async file => plainText(await file.arrayBuffer()),
  whenBlank: 'The uploaded plain text file is empty.',
};

const READERS = new Map(Object.entries({ pdf: PDF, docx: WORD, doc: WORD, txt: PLAIN, md: PLAIN }));

const PARSE_ERROR = 'File parse error. Feel free to copy & paste your content manually below.';

/** A library's own message is written for programmers, so it follows our advice. */
function explain(error: unknown, { whenNotLoaded }: Reader): string {
  // A reader without whenNotLoaded falls through to the general parse error even when an import
  // failed.
  if (error instanceof ImportError && whenNotLoaded) return importFailure(error, whenNotLoaded);
  if (error instanceof OldWordFileError) return error.message;
  return messageOf(error) ? `${PARSE_ERROR} (${messageOf(error)})` : PARSE_ERROR;
}

async function readText(file: File): Promise<string> {
  // "Plan.PDF" gives "pdf". A name without a dot is looked up whole, so "README" finds no reader.
  const reader = READERS.get(file.name.split('.').pop()!.toLowerCase());
  if (!reader)
    throw new Error('Unsupported format. Please select a .pdf, .docx, .txt, or .md curriculum document.');
  updateLoadingStageIfVisible(reader.stage);
  const text = await reader.read(file).catch(cause => {
    throw new Error(explain(cause, reader), { cause });
  });
  // Outside the catch above, so this message reaches the user as written, without the parse
  // advice.
  if (!text.trim()) throw new Error(reader.whenBlank);
  return text;
}

export async function processFile(file: File): Promise<void> {
  startLoading('Preparing document reader...');
  try {
    const extractedText = await readText(file);
    Object.assign(state, { extractedText, fileName: file.name, useManual: false, isLoading: false });
    render();
  } catch (error) {
    console.error('❌ Failed to read the document:', error);
    // The flag has to be cleared on this path too, or generatePresentation would keep returning at
    // once.
    Object.assign(state, { useManual: true, isLoading: false });
    showFailure(messageOf(error));
  }
}
