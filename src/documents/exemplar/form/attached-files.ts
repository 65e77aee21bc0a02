/*
 * Draws the cards of everything attached to a request and keeps track of which attachments an
 * earlier request has already read. The attachments themselves live in the shared `state`.
 * Removing and clearing here put new arrays there and redraw the list from them, so code elsewhere
 * that changes an entry has to call the renderer itself. One function takes a snapshot when a
 * request is complete, and the other compares the lists with that snapshot before the next one.
 * Both work by object identity, not by file name.
 */
import check from 'icon:check';
import textFile from 'icon:file-lines';
import pdfFile from 'icon:file-pdf';
import wordFile from 'icon:file-word';
import archive from 'icon:file-zipper';
import warning from 'icon:triangle-exclamation';
import cross from 'icon:xmark';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import {
  isTooLong,
  type ReferenceFileEntry,
  type ReferenceImage,
} from '../../../domain/documents/reference-files';
import { byId } from '../../../ui/elements';
import { keepFocus } from '../../../ui/keep-focus';
import { confirmOldAttachments } from '../../elements';
import { state } from '../state';
import { spinner } from '../status';

/**
 * The keys carry their dot, as `entry.ext` does. An extension that isn't here gets the plain text
 * icon in `documentCard`.
 */
const ICONS: Record<string, TemplateResult> = {
  '.pdf': pdfFile,
  '.docx': wordFile,
  '.doc': wordFile,
  '.zip': archive,
};

/**
 * The clicked button goes away with its card, so the file input is named as the place for the
 * focus.
 */
const drawAfterRemoval = () => keepFocus(renderAttachedFilesList, () => byId('notes-file-input').focus());

/**
 * The attachment may be in either list, so both are filtered. Of two files with the same name,
 * only the clicked one goes.
 */
function remove(attachment: ReferenceFileEntry | ReferenceImage): void {
  state.attachedImages = state.attachedImages.filter(image => image !== attachment);
  state.attachedReferenceFiles = state.attachedReferenceFiles.filter(entry => entry !== attachment);
  drawAfterRemoval();
}

const removeButton = (title: string, name: string, attachment: ReferenceFileEntry | ReferenceImage) => html`
  <button class="btn btn-quiet btn-icon" type="button" title=${title} aria-label="${title}: ${name}"
    @click=${() => remove(attachment)}>${cross}</button>`;

/**
 * The data URL can be megabytes long, so `guard` builds it again only for another image object. A
 * change of `data` inside the same object would not be drawn.
 */
const imageCard = (image: ReferenceImage) => html`
  <li class="file-card">
    <img alt="" src=${guard([image], () => `data:${image.mimeType};base64,${image.data}`)} />
    <div>
      <strong>${image.filename}</strong>
      <p class="file-ready">${check} ${image.sizeMb} MB · Image (read visually)</p>
    </div>
    ${removeButton('Remove image', image.filename, image)}
  </li>`;

function statusLine({ status, error, sizeMb, content, wordCount = 0 }: ReferenceFileEntry): TemplateResult {
  if (status === 'reading') return html`<p class="soft">${spinner} Processing...</p>`;
  if (status === 'error') return html`<p class="file-error">${warning} ${error || 'Failed'}</p>`;
  return html`<p class="file-ready">${check} ${sizeMb} MB (${wordCount.toLocaleString()} words) · Ready for AI reading${isTooLong(content) ? ': only its beginning and a later part' : nothing}</p>`;
}

const documentCard = (entry: ReferenceFileEntry) => html`
  <li class="file-card">
    ${ICONS[entry.ext] ?? textFile}
    <div><strong>${entry.name}</strong>${statusLine(entry)}</div>
    ${removeButton('Remove file', entry.name, entry)}
  </li>`;

export function renderAttachedFilesList(): void {
  const cards = [...state.attachedImages.map(imageCard), ...state.attachedReferenceFiles.map(documentCard)];
  byId('notes-attached-files-container').hidden = !cards.length;
  byId('attached-files-num').textContent = String(cards.length);
  render(cards, byId('notes-file-list'));
}

export function clearAllNotesFiles(): void {
  state.attachedImages = [];
  state.attachedReferenceFiles = [];
  drawAfterRemoval();
}

let lastRead: { subject: string; attached: (ReferenceFileEntry | ReferenceImage)[] } | undefined;

/** To be called once nothing more joins a request. */
export function noteRead(subject: string): void {
  lastRead = { subject, attached: [...state.attachedReferenceFiles, ...state.attachedImages] };
}

/** To be called before a request is built. What was read for another subject stays only if the teacher wants it so. */
export function askAboutOldFiles(subject: string): void {
  // A file that is attached a second time is a new object and doesn't count as old.
  const isOld = (attached: ReferenceFileEntry | ReferenceImage) => lastRead?.attached.includes(attached);
  const documents = state.attachedReferenceFiles.filter(entry => entry.status === 'ready' && isOld(entry));
  const names = [
    ...documents.map(({ name }) => name),
    ...state.attachedImages.filter(isOld).map(({ filename }) => filename),
  ];
  if (lastRead && lastRead.subject !== subject && !confirmOldAttachments(names, lastRead.subject)) {
    // With a and b read for one subject, and a and c attached now for another, a refusal leaves
    // only c. Old documents that aren't ready go too, though the question didn't name them.
    state.attachedReferenceFiles = state.attachedReferenceFiles.filter(entry => !isOld(entry));
    state.attachedImages = state.attachedImages.filter(image => !isOld(image));
    renderAttachedFilesList();
  }
}
