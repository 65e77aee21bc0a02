import { retryImport } from '../retry-import';

/** The readers are large and are fetched on first use; an `ImportError` says that one could not be. */

/** The text of each page of a PDF, up to `limit` pages: its text items joined by blanks. */
export async function pdfPages(bytes: ArrayBuffer, limit = Number.POSITIVE_INFINITY): Promise<string[]> {
  const { openPdf } = await retryImport(() => import('./pdf-reader'));
  const task = await openPdf(bytes);
  try {
    const pdf = await task.promise;
    const pages: string[] = [];
    for (let number = 1; number <= Math.min(pdf.numPages, limit); number++) {
      const { items } = await (await pdf.getPage(number)).getTextContent();
      pages.push(items.map(item => ('str' in item ? item.str : '')).join(' '));
    }
    return pages;
  } finally {
    await task.destroy();
  }
}

/** A text file in whatever its program wrote: older editors save a Filipino ñ in one byte, others everything in two. */
export function plainText(bytes: ArrayBuffer): string {
  const [first, second] = new Uint8Array(bytes);
  const decode = (encoding: string, fatal = false) => new TextDecoder(encoding, { fatal }).decode(bytes);
  if (first === 0xff && second === 0xfe) return decode('utf-16le');
  if (first === 0xfe && second === 0xff) return decode('utf-16be');
  try {
    return decode('utf-8', true);
  } catch {
    return decode('windows-1252');
  }
}

/** A Word file in the format from before .docx. */
export class OldWordFileError extends Error {
  override message = 'This is an old Word file (.doc). Save it as .docx first.';
}

/** That format begins with these bytes, whatever the file is called now. */
const isOldWord = (bytes: ArrayBuffer) =>
  new Uint8Array(bytes).slice(0, 4).join() === [0xd0, 0xcf, 0x11, 0xe0].join();

interface WordElement {
  type: string;
  value?: string;
  children?: WordElement[];
}

const SIGNS: Record<string, string> = { tab: '\t', break: '\n' };

function rawText({ type, value, children = [] }: WordElement): string {
  const text = value ?? SIGNS[type] ?? children.map(rawText).join('');
  return type === 'paragraph' ? `${text}\n\n` : text;
}

/**
 * The raw paragraphs of a .docx file. The reader's own raw text leaves out the line breaks within a paragraph, and so
 * joins a question to its choices.
 */
export async function wordText(bytes: ArrayBuffer, name = ''): Promise<string> {
  const { default: mammoth } = await retryImport(() => import('mammoth'));
  try {
    let text = '';
    const transformDocument = (document: WordElement) => {
      text = rawText(document);
      return { ...document, children: [] };
    };
    await mammoth.convertToHtml({ arrayBuffer: bytes }, { transformDocument });
    return text;
  } catch (cause) {
    throw /\.doc$/i.test(name) || isOldWord(bytes) ? new OldWordFileError(undefined, { cause }) : cause;
  }
}

/** The files of a ZIP archive in its own order, without its folders. Each is unpacked when it is asked for. */
export async function archiveEntries(bytes: ArrayBuffer) {
  const { default: JSZip } = await retryImport(() => import('jszip'));
  const { files } = await JSZip.loadAsync(bytes);
  return Object.values(files)
    .filter(file => !file.dir)
    .map(file => ({
      path: file.name,
      text: async () => plainText(await file.async('arraybuffer')),
      bytes: () => file.async('arraybuffer'),
    }));
}

export type ArchiveEntry = Awaited<ReturnType<typeof archiveEntries>>[number];
