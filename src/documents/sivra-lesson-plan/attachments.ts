/*
 * Handles what the teacher attaches to a weekly plan: one reference document and up to six
 * pictures. Picked files are checked, pictures are shrunk and read one after another, and the
 * results go into state.file and state.refImages, from which the card and the grid are drawn. Code
 * that needs the pictures must first wait for imagesRead.
 */
import cross from 'icon:xmark';
import { html, render } from 'lit-html';
import { readDataUrl } from '../../core/files/read-file';
import { shrinkPicture } from '../../core/files/shrink-picture';
import { extensionOf, sizeInMb } from '../../domain/documents/reference-files';
import { isSameButForTypos } from '../../domain/documents/typos';
import { byId } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';
import { confirmOldAttachments, getProvider, onFilesPicked } from '../elements';
import { drawRows } from './matrix';
import { DOCUMENT_TYPES } from './reference-document';
import { state, type WeeklyPlanImage } from './state';
import { showExtractStatus, showLine } from './status';

const MAX_IMAGES = 6;
const MAX_IMAGE_BYTES = 1_800_000;

function showDocument(file: File | null): void {
  state.file = file;
  byId('document-zone').hidden = Boolean(file);
  byId('document-card').hidden = !file;
  byId('document-name').textContent = file?.name ?? '';
  byId('document-size').textContent = file ? `${sizeInMb(file.size)} MB` : '';
  drawRows();
  // The control that had the focus has just been hidden.
  byId(file ? 'document-remove' : 'document-input').focus();
}

/**
 * The file's extension decides, not its MIME type. A refused file leaves the document attached
 * before in place.
 */
function chooseDocument([file]: File[]): void {
  if (DOCUMENT_TYPES[extensionOf(file.name)]) showDocument(file);
  else alert('Please upload a .doc, .docx, or .pdf file.');
}

export function clearFile(): void {
  showDocument(null);
  showExtractStatus('');
}

export function removeRefImage(index: number): void {
  // This changes the array in place, so whoever needs the list as it was has to hold a copy.
  state.refImages.splice(index, 1);
  keepFocus(renderImagesGrid, () => byId('images-input').focus());
}

/** Leaves out what the last plan was made from, if this one has another subject and the teacher wants it so. */
export function askAboutOldAttachments(subject: string): void {
  const { madeFrom, file, refImages } = state;
  // A subject that is filled in only now is no other one.
  if (!madeFrom?.subject.trim() || isSameButForTypos(madeFrom.subject, subject)) return;
  // Compares by identity: a picture that was removed and picked again is a new object and counts
  // as new. With no document now or then, null equals null, which is why the names below also test
  // that something is attached.
  const isOld = (attached: unknown) =>
    attached === madeFrom.source || madeFrom.images.some(image => image === attached);
  // With an old document and one newly added picture, only the document's name is put to the
  // teacher.
  const names = [file, ...refImages].flatMap(attached => (attached && isOld(attached) ? attached.name : []));
  if (confirmOldAttachments(names, madeFrom.subject)) return;
  if (isOld(file)) clearFile();
  state.refImages = refImages.filter(image => !isOld(image));
  renderImagesGrid();
}

const thumbnail = ({ name, url }: WeeklyPlanImage, index: number) => html`
  <li>
    <img src=${url} alt=${name} />
    <button class="btn btn-danger btn-icon" type="button" title="Remove" aria-label="Remove ${name}"
      @click=${() => removeRefImage(index)}>${cross}</button>
  </li>`;

export function renderImagesGrid(): void {
  const count = state.refImages.length;
  const images = count > 1 ? 'images' : 'image';
  byId('images-grid').hidden = !count;
  render(state.refImages.map(thumbnail), byId('images-grid'));
  showLine('images-note', count ? `${count} ${images} attached — will be analyzed visually by the AI.` : '');
  const keptNotice = count ? ` Your ${count} attached ${images} will be used when you switch back.` : '';
  showLine(
    'images-workers-note',
    getProvider() === 'gemini' ? '' : `Image references work with the My Gemini API engine.${keptNotice}`,
  );
}

async function addImage(photo: File): Promise<void> {
  try {
    const file = await shrinkPicture(photo, MAX_IMAGE_BYTES);
    // The limit applies to the shrunk file, so a 5 MB photo still gets in if shrinking brings it
    // to 1,800,000 bytes or less.
    if (file.size > MAX_IMAGE_BYTES) {
      return alert(`${file.name} is over 1.8 MB and was skipped. Please use a smaller image.`);
    }
    const url = await readDataUrl(file);
    // A second batch may have filled the list meanwhile.
    if (state.refImages.length === MAX_IMAGES) return;
    // The url is for the thumbnail, and data is the same content without its prefix:
    // "data:image/png;base64,AAAA" leaves "AAAA".
    state.refImages.push({
      name: file.name,
      mimeType: file.type,
      url,
      data: url.slice(url.indexOf(',') + 1),
    });
  } catch {
    alert(`Could not read image "${photo.name}".`);
  }
}

async function addImages(files: File[]): Promise<void> {
  // Files that aren't images are passed over silently. The pictures are awaited in turn so that
  // the count is right at each step: with four held and five picked, two are added, and the third
  // brings the alert and ends the loop.
  for (const file of files.filter(({ type }) => type.startsWith('image/'))) {
    if (state.refImages.length === MAX_IMAGES) {
      alert('Maximum of 6 reference images.');
      break;
    }
    await addImage(file);
  }
  renderImagesGrid();
}

/** A cheap phone takes a second for each photo, and a request made meanwhile waits for them. */
export let imagesRead = Promise.resolve();

export function startAttachments(): void {
  onFilesPicked('document-input', chooseDocument);
  onFilesPicked('images-input', files => {
    // Each batch is chained to the one before, so two quick picks don't read at the same time.
    // addImage catches its own failures, so an unreadable photo doesn't break the chain for later
    // batches.
    imagesRead = imagesRead.then(() => addImages(files));
  });
}
