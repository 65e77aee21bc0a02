/*
 * Takes in files from the picker or the drop zone and turns them into attachments in the shared
 * `state`. Images are shrunk, checked against the limits and stored as base64; everything else
 * becomes a document entry that is listed at once and gets its text later. Images come first and
 * then the documents, one after another, with the list redrawn as results arrive. A file that
 * fails is reported on its own and doesn't stop the others.
 */
import { listenForDrops } from '../../../core/files/choose-file';
import { readBase64 } from '../../../core/files/read-file';
import { shrinkPicture } from '../../../core/files/shrink-picture';
import { isWorkersEngine } from '../../../domain/ai';
import { messageOf } from '../../../domain/basics/errors';
import {
  captionOf,
  extensionOf,
  imageTypeOf,
  MEBIBYTE,
  type ReferenceFileEntry,
  sizeInMb,
  truncateDocumentText,
} from '../../../domain/documents/reference-files';
import { byId } from '../../../ui/elements';
import { getProvider, onFilesPicked } from '../../elements';
import { state } from '../state';
import { clearAllNotesFiles, renderAttachedFilesList } from './attached-files';
import { extractTextFromFile } from './extract-text';

const MAX_IMAGE_BYTES = 2 * MEBIBYTE;

function acceptsImage(name: string, size: number): boolean {
  if (size > MAX_IMAGE_BYTES) {
    alert(`"${name}" is too large (max 2 MB per image).`);
    return false;
  }
  // The sum starts with the new image. With three of 2 MB attached, one of 1.5 MB makes 7.5 and
  // raises no question.
  const total = state.attachedImages.reduce((sum, { sizeMb }) => sum + Number(sizeMb), size / MEBIBYTE);
  const sizeQuestion = `You have attached about ${total.toFixed(1)} MB of images total. Very large images consume more AI tokens and may slow generation. Continue anyway?`;
  if (total > 8 && !confirm(sizeQuestion)) return false;
  const ignoredQuestion =
    'The current engine cannot read images. Images will be ignored during generation. Switch engine, or continue anyway?';
  return !isWorkersEngine(getProvider()) || confirm(ignoredQuestion);
}

const nameOf = (file: File) => file.name || 'document';

async function attachImage(photo: File, filename: string, type: string): Promise<void> {
  try {
    // The limit is checked after shrinking, so a larger photo is accepted if it comes out small
    // enough.
    const file = await shrinkPicture(photo, MAX_IMAGE_BYTES);
    // The same object back means that nothing was converted, and the type found at upload still
    // holds. A converted picture brings its own.
    const mimeType = file === photo ? type : file.type;
    if (!acceptsImage(filename, file.size)) return;
    const data = await readBase64(file);
    state.attachedImages.push({
      filename,
      mimeType,
      data,
      caption: captionOf(filename),
      sizeMb: sizeInMb(file.size),
    });
  } catch {
    // The failure ends here. If it went on, `imagesRead` would stay rejected and later uploads
    // would skip their images.
    alert(`Could not read image "${filename}".`);
  }
}

/**
 * The object in the list is the one that `readDocument` changes later, so it must not be replaced
 * by a copy.
 */
const entryOf = (file: File): ReferenceFileEntry => ({
  id: `file_${Date.now()}_${Math.random().toString(36).slice(2, 7)}`,
  name: nameOf(file),
  sizeMb: sizeInMb(file.size),
  ext: extensionOf(nameOf(file)),
  content: '',
  status: 'reading',
});

async function readDocument(file: File, entry: ReferenceFileEntry): Promise<void> {
  // An entry that is removed meanwhile still gets its result, but is in no list.
  try {
    entry.content = truncateDocumentText((await extractTextFromFile(file, entry.ext)).trim());
    if (!entry.content) throw new Error('No readable text extracted from document');
    // Counts the words that are left after truncation, not those of the whole file. The text is
    // not empty here, so the count is at least 1.
    entry.wordCount = entry.content.split(/\s+/).length;
    entry.status = 'ready';
  } catch (error) {
    entry.error = messageOf(error);
    entry.status = 'error';
  }
}

/** A cheap phone takes a second for each photo, and a request made meanwhile waits for them. */
export let imagesRead = Promise.resolve();

export async function handleMultipleFilesUpload(files: File[]): Promise<void> {
  const typeOf = (file: File) => imageTypeOf(nameOf(file), file.type);
  // All are listed before the first is read: an exemplar made meanwhile names those that it had to do without.
  const documents = files.filter(file => !typeOf(file)).map(file => ({ file, entry: entryOf(file) }));
  state.attachedReferenceFiles.push(...documents.map(({ entry }) => entry));
  renderAttachedFilesList();
  // A second upload queues behind the first. Its size check thus sees the images that the first
  // one has added.
  imagesRead = imagesRead.then(async () => {
    for (const file of files) {
      const imageType = typeOf(file);
      if (imageType) await attachImage(file, nameOf(file), imageType);
    }
  });
  await imagesRead;
  renderAttachedFilesList();
  // The entry shows its result or its error only after the redraw, since `readDocument` changes
  // just the object.
  for (const { file, entry } of documents) {
    await readDocument(file, entry);
    renderAttachedFilesList();
  }
}

export function startIntake(): void {
  onFilesPicked('notes-file-input', handleMultipleFilesUpload);
  byId('clear-all-notes-files-btn').addEventListener('click', clearAllNotesFiles);
  listenForDrops(byId('notes-dropzone'), handleMultipleFilesUpload);
}
