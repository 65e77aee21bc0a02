/*
 * Keeps the files that a teacher attaches for a quiz, shows them as a list, and turns them into
 * parts of the request. Dropped and chosen files both go through `addFiles`, and files leave
 * through `removeFiles`; each changes `qgAttachedFiles` and then renders the list anew. Nothing is
 * read on attaching: `readAttachments` does that later, and reports a file that fails instead of
 * throwing.
 */
import pdfIcon from 'icon:file-pdf';
import wordIcon from 'icon:file-word';
import xmark from 'icon:xmark';
import { html, render } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { listenForDrops, takeChosenFiles } from '../../core/files/choose-file';
import { OldWordFileError, pdfPages, wordText } from '../../core/files/file-text';
import { readBase64 } from '../../core/files/read-file';
import { shrinkPicture } from '../../core/files/shrink-picture';
import { MEBIBYTE } from '../../domain/documents/reference-files';
import { attachedText, type PromptPart } from '../../domain/tools/quiz-prompt';
import { byId } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';

/**
 * Checked for documents when they are attached; a file of exactly this size still passes.
 */
const MAX_BYTES = 10 * MEBIBYTE;
/** The service takes 20 MB in all. */
const MAX_PICTURE_BYTES = 2 * MEBIBYTE;

interface Attachment {
  file: File;
  kind: 'picture' | 'PDF' | 'DOCX';
  /** an object address, for pictures */
  preview?: string;
}

/**
 * Changed in place, so that importers keep seeing the current list.
 */
export const qgAttachedFiles: Attachment[] = [];

function kindOf(name: string): Attachment['kind'] | undefined {
  // What follows the last dot, in lower case: `Photo.JPG` gives `jpg`.
  const extension = name.split('.').at(-1)!.toLowerCase();
  if (['jpg', 'jpeg', 'png', 'gif', 'webp'].includes(extension)) return 'picture';
  if (extension === 'pdf') return 'PDF';
  // An old `.doc` gets in as well; if reading it ends in an `OldWordFileError`, the teacher is
  // told to save it as `.docx`.
  if (extension === 'docx' || extension === 'doc') return 'DOCX';
}

const formatSize = (bytes: number) =>
  bytes < MEBIBYTE ? `${(bytes / 1024).toFixed(1)}KB` : `${(bytes / MEBIBYTE).toFixed(1)}MB`;

/**
 * `removedAt` is where the focus can go once a file has left. With the second of three files
 * removed, the former third now has its button at position 1. With the last one removed there is
 * no button there, and the file input is taken.
 */
function renderAttachments(removedAt = 0): void {
  // Keyed by the attachment itself, so a row stays with its file when others leave. The buttons
  // remove by position, which is why each change of the list has to be followed by a render.
  const entries = repeat(
    qgAttachedFiles,
    attachment => attachment,
    ({ file, kind, preview }, position) => html`<li class="file-card">
      ${preview ? html`<img src=${preview} alt="" />` : kind === 'PDF' ? pdfIcon : wordIcon}
      <div><strong>${file.name}</strong> <span class="soft">${formatSize(file.size)}</span></div>
      <button class="btn btn-quiet btn-icon" type="button" title="Remove" aria-label="Remove ${file.name}"
        @click=${() => qgRemoveFile(position)}>${xmark}</button>
    </li>`,
  );
  const list = byId('qg-upload-files');
  keepFocus(
    () => render(entries, list),
    () => (list.querySelectorAll('button')[removedAt] ?? byId('qg-file-input')).focus(),
  );
}

function addFiles(files: File[]): void {
  // A refused file doesn't stop the ones after it. Size is tested before kind, so a large file of
  // an unsupported type is told about its size.
  for (const file of files) {
    const kind = kindOf(file.name);
    // A photo is made smaller before it is sent.
    if (kind !== 'picture' && file.size > MAX_BYTES) alert(`${file.name} exceeds 10MB limit.`);
    else if (!kind) alert(`${file.name} is not a supported file type.`);
    else
      qgAttachedFiles.push({
        file,
        kind,
        preview: kind === 'picture' ? URL.createObjectURL(file) : undefined,
      });
  }
  renderAttachments();
}

function removeFiles(position: number, count: number): void {
  // An object address keeps its file in memory until it is revoked.
  for (const { preview } of qgAttachedFiles.splice(position, count))
    if (preview) URL.revokeObjectURL(preview);
  renderAttachments(position);
}

export const qgRemoveFile = (position: number): void => removeFiles(position, 1);

export const clearAttachments = (): void => removeFiles(0, qgAttachedFiles.length);

export function listenForFiles(): void {
  listenForDrops(byId('qg-upload-zone'), addFiles);
  byId('qg-file-input').addEventListener('change', event => addFiles(takeChosenFiles(event)));
}

/** Undefined for a document without text, such as a scan. */
async function extract({ file, kind }: Attachment): Promise<PromptPart | undefined> {
  // Decoding rejects for a picture that the browser can't read, and `readAttachments` catches
  // that. Only the attempt matters, so the bitmap is closed at once.
  if (kind === 'picture') {
    // The service refuses the whole request over one damaged picture.
    (await createImageBitmap(file)).close();
    // Type and data both come from the shrunk picture, so they agree even if shrinking has changed
    // the format.
    const picture = await shrinkPicture(file, MAX_PICTURE_BYTES);
    return { inlineData: { mimeType: picture.type, data: await readBase64(picture) } };
  }
  const bytes = await file.arrayBuffer();
  const text = (
    kind === 'PDF' ? (await pdfPages(bytes)).join('\n') : await wordText(bytes, file.name)
  ).trim();
  // Text of nothing but white space is empty after `trim` and counts as none.
  return text ? attachedText(file.name, text) : undefined;
}

/** The attachments as parts of the request, and the names of those that gave nothing. */
export async function readAttachments(): Promise<{ parts: PromptPart[]; unread: string[] }> {
  const parts: PromptPart[] = [];
  const unread: string[] = [];
  // One after the other, so the parts keep the order of the list.
  for (const attachment of qgAttachedFiles) {
    const { name } = attachment.file;
    try {
      // Each file has its own `try`, so one that can't be read doesn't cost the others.
      const part = await extract(attachment);
      if (part) parts.push(part);
      else unread.push(name);
    } catch (error) {
      console.warn(`⚠️ Could not read ${name}:`, error);
      unread.push(error instanceof OldWordFileError ? `${name} (save it as .docx first)` : name);
      // A document that failed still gets a part that names it, so the request mentions the gap. A
      // picture that failed, or a document without text, is only named in `unread`.
      if (attachment.kind !== 'picture') {
        parts.push(attachedText(name, `[Could not extract ${attachment.kind} text: ${name}]`));
      }
    }
  }
  return { parts, unread };
}
