import { markCell } from '../preview/editing';

/** Word shows no SVG. Empty when the picture can't be converted. */
async function svgToPngDataUri(address: string): Promise<string> {
  try {
    const picture = new Image();
    picture.src = address;
    await picture.decode();
    const canvas = document.createElement('canvas');
    canvas.width = picture.naturalWidth || 160;
    canvas.height = picture.naturalHeight || 160;
    const context = canvas.getContext('2d')!;
    context.fillStyle = '#fff';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.drawImage(picture, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL('image/png');
  } catch {
    return '';
  }
}

/** The document without the marks of editing, and with pictures that hold outside this page. */
export async function cleanCopy(root: HTMLElement): Promise<HTMLElement> {
  const copy = root.cloneNode(true) as HTMLElement;
  for (const cell of copy.querySelectorAll<HTMLElement>('.editable-cell')) {
    markCell(cell, false);
    cell.classList.remove('editable-cell');
  }
  for (const picture of copy.querySelectorAll('img')) {
    const address = picture.src;
    picture.src = (address.endsWith('.svg') && (await svgToPngDataUri(address))) || address;
  }
  return copy;
}
