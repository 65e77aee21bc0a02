import { pdfPages, wordText } from '../../core/files/file-text';
import { ImportError } from '../../core/retry-import';
import { messageOf } from '../engines/requests';
import { render, showFailure, state } from '../state';
import { setStage, startLoading } from './loading';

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
  read: async file => wordText(await file.arrayBuffer()),
  whenBlank: 'We found no text layout inside this document.',
  whenNotLoaded: 'Word file reader is loading. Please re-upload in a few moments.',
};

const PLAIN: Reader = {
  stage: 'Reading raw plaintext file...',
  read: file => file.text(),
  whenBlank: 'The uploaded plain text file is empty.',
};

const READERS = new Map(Object.entries({ pdf: PDF, docx: WORD, doc: WORD, txt: PLAIN, md: PLAIN }));

export async function processFile(file: File): Promise<void> {
  startLoading('Preparing document reader...');
  const reader = READERS.get(file.name.split('.').pop()!.toLowerCase());
  try {
    if (!reader)
      throw new Error('Unsupported format. Please select a .pdf, .docx, .txt, or .md curriculum document.');
    setStage(reader.stage);
    const text = await reader.read(file);
    if (!text.trim()) throw new Error(reader.whenBlank);
    Object.assign(state, { extractedText: text, fileName: file.name, useManual: false, isLoading: false });
    render();
  } catch (error) {
    console.error('❌ Failed to read the document:', error);
    Object.assign(state, { useManual: true, isLoading: false });
    showFailure(
      (error instanceof ImportError && reader?.whenNotLoaded) ||
        messageOf(error) ||
        'File parse error. Feel free to copy & paste your content manually below.',
    );
  }
}
