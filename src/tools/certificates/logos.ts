/*
 * Fills, clears and adds the logo slots of a page. `cmUploadLogo` notes page and slot in `target`
 * and opens the file chooser; the file arrives later in `cmHandleLogoFile`, which shrinks it to a
 * PNG data URL and hands it to `setLogo`. History is recorded before a slot changes, so that undo
 * can return to the state without the change.
 */
import { withChosenFile } from '../../core/files/choose-file';
import { readDataUrl } from '../../core/files/read-file';
import type { CertificatePage } from '../../domain/tools/certificate';
import { byId } from '../../ui/elements';
import { showToastNotification } from '../../ui/messages';
import { onChanged } from './canvas/apply-to-all';
import { cmRebuildCanvas } from './canvas/canvas';
import { commitEditedText } from './canvas/commit-text';
import { renderLogoSlots } from './form';
import { pushHistory } from './history';
import { currentPage } from './state';

/** What the picture chooser was opened for. */
let target: { page: CertificatePage; slot: number } | undefined;

function setLogo(page: CertificatePage, slot: number, picture: string | null): void {
  const before = page.logos[slot];
  page.logos[slot] = picture;
  // Another page may have been opened while the file was being read. The logo is still stored in
  // the page it was chosen for, but the form and canvas show a different one and are left alone.
  if (page !== currentPage()) return;
  commitEditedText(document.activeElement);
  renderLogoSlots(page);
  cmRebuildCanvas();
  onChanged(slot, before);
}

/** The longer side in pixels: sharp in print at the size of a logo. */
const LOGO_SIZE = 320;

/** An SVG without a size of its own has none on a canvas either, or the browser makes one up. */
async function sizedSvg(file: File): Promise<Blob> {
  const svg = new DOMParser().parseFromString(await file.text(), 'image/svg+xml').documentElement;
  const [, , width, height] = (svg.getAttribute('viewBox') ?? '')
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  // A missing `viewBox` yields only [0], so `width` is undefined and the file passes through
  // unchanged; '0 0 200 100' yields 200 by 100.
  if (!(width > 0 && height > 0)) return file;
  svg.setAttribute('width', String(width));
  svg.setAttribute('height', String(height));
  return new Blob([new XMLSerializer().serializeToString(svg)], { type: file.type });
}

/** A small PNG: every page of the PDF and every step back holds the logo whole. */
async function readLogo(file: File): Promise<string> {
  const image = new Image();
  image.src = await readDataUrl(file.type === 'image/svg+xml' ? await sizedSvg(file) : file);
  await image.decode();
  const { naturalWidth: width, naturalHeight: height } = image;
  // The longer side becomes 320 for large and small pictures alike: 1600 by 400 gives a scale of
  // 0.2 and a canvas of 320 by 80. The minimum of 1 below keeps a very thin picture from rounding
  // to a side of 0.
  const scale = LOGO_SIZE / Math.max(width, height);
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width * scale));
  canvas.height = Math.max(1, Math.round(height * scale));
  const context = canvas.getContext('2d')!;
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL('image/png');
}

export function cmUploadLogo(slot: number | string): void {
  target = { page: currentPage(), slot: Number(slot) };
  byId('cm-logo-file').click();
}

export function cmHandleLogoFile(event: Event): Promise<void> {
  return withChosenFile(event, async file => {
    if (!target || !file.type.startsWith('image/')) return;
    // Taken out before the waiting starts, as another `cmUploadLogo` may replace `target`
    // meanwhile.
    const { page, slot } = target;
    pushHistory();
    const picture = await readLogo(file).catch(() => undefined);
    if (picture) setLogo(page, slot, picture);
    else showToastNotification(`Could not read: ${file.name}.`, 'error');
  });
}

export function cmRemoveLogo(slot: number | string): void {
  pushHistory();
  setLogo(currentPage(), Number(slot), null);
}

export function cmAddLogoSlot(): void {
  pushHistory();
  const page = currentPage();
  // `push` returns the new length, which keeps the slot count equal to the array.
  page.maxLogoSlots = page.logos.push(null);
  renderLogoSlots(page);
}
