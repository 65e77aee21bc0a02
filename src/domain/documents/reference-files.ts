export interface ReferenceFileEntry {
  id: string;
  name: string;
  sizeMb: string;
  ext: string;
  content: string;
  status: 'reading' | 'ready' | 'error';
  wordCount?: number;
  error?: string;
}

export interface ReferenceImage {
  filename: string;
  mimeType: string;
  /** Base64, without the head of a data URL */
  data: string;
  caption: string;
  sizeMb: string;
}

export const MEBIBYTE = 1024 * 1024;

export const sizeInMb = (bytes: number): string => (bytes / MEBIBYTE).toFixed(2);

/** With its dot. A name without one counts whole. */
export const extensionOf = (name: string): string => `.${name.split('.').pop()!.toLowerCase()}`;

/** The media type of an image that the AI can read; undefined for every other file. */
export function imageTypeOf(name: string, type: string): string | undefined {
  const [, kind] = /\.(jpe?g|png|webp)$/i.exec(name) ?? [];
  if (!kind && !/image\/(jpe?g|png|webp)/.test(type)) return undefined;
  const mimeType = type.startsWith('image/') ? type : `image/${kind?.toLowerCase()}`;
  return mimeType.replace('image/jpg', 'image/jpeg');
}

export const captionOf = (name: string): string => name.replace(/\.[^.]+$/, '').replace(/[_-]+/g, ' ');

const HEAD = 8400;
const TAIL = 3600;

/** Also of a text that has been cut. */
export const isTooLong = (text: string): boolean => text.length > HEAD + TAIL;

/** Keeps the beginning and the end of a long document, where its aims and its summary usually are. */
export function truncateDocumentText(text = ''): string {
  if (!isTooLong(text)) return text;
  return `${text.slice(0, HEAD)}\n[... MIDDLE SECTION TRUNCATED TO SAVE AI TOKEN BUDGET ...]\n${text.slice(-TAIL)}`;
}
