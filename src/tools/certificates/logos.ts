import { withChosenFile } from '../../core/files/choose-file';
import { readDataUrl } from '../../core/files/read-file';
import type { CertificatePage } from '../../domain/tools/certificate';
import { byId } from '../../ui/elements';
import { showToastNotification } from '../../ui/messages';
import { cmRebuildCanvas } from './canvas/canvas';
import { commitEditedText } from './canvas/commit-text';
import { renderLogoSlots } from './form';
import { pushHistory } from './history';
import { currentPage } from './state';

/** What the picture chooser was opened for. */
let target: { page: CertificatePage; slot: number } | undefined;

function setLogo(page: CertificatePage, slot: number, picture: string | null): void {
  page.logos[slot] = picture;
  if (page !== currentPage()) return;
  commitEditedText(document.activeElement);
  renderLogoSlots(page);
  cmRebuildCanvas();
}

async function readPicture(file: File): Promise<string> {
  const image = new Image();
  const picture = await readDataUrl(file);
  image.src = picture;
  await image.decode();
  return picture;
}

export function cmUploadLogo(slot: number | string): void {
  target = { page: currentPage(), slot: Number(slot) };
  byId('cm-logo-file').click();
}

export function cmHandleLogoFile(event: Event): Promise<void> {
  return withChosenFile(event, async file => {
    if (!target || !file.type.startsWith('image/')) return;
    const { page, slot } = target;
    pushHistory();
    const picture = await readPicture(file).catch(() => undefined);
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
  page.maxLogoSlots = page.logos.push(null);
  renderLogoSlots(page);
}
