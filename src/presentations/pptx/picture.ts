import { rgbToHex } from '../../domain/presentations/colors';
import { contain, PAGE } from './geometry';

export interface Picture {
  /** a PNG or JPEG as a data address */
  data: string;
  /** width to height */
  ratio: number;
  /** what text that lies over it is read against */
  meanColor: string;
}

/** Services mislabel their pictures, so the first bytes decide. */
const SIGNATURES = { 'image/png': 'iVBORw0KGg', 'image/jpeg': '/9j/' };

function canvasOf(width: number, height: number): CanvasRenderingContext2D {
  return Object.assign(document.createElement('canvas'), { width, height }).getContext('2d', {
    willReadFrequently: true,
  })!;
}

function meanColorOf(image: HTMLImageElement): string {
  const side = 8;
  const context = canvasOf(side, side);
  context.drawImage(image, 0, 0, side, side);
  const { data } = context.getImageData(0, 0, side, side);
  const mean = [0, 0, 0];
  data.forEach((value, index) => {
    if (index % 4 < 3) mean[index % 4] += value / side ** 2;
  });
  return rgbToHex(mean);
}

/**
 * Makes a stored picture fit for the file; rejects when it can't be decoded. A page's background is stretched
 * by every reader, so `forPage` crops it to the page's proportions first.
 */
export async function preparePicture(entry: string, forPage = false): Promise<Picture> {
  const isAddress = entry.startsWith('data:image');
  const base64 = entry.slice(entry.indexOf(',') + 1);
  const [type] = Object.entries(SIGNATURES).find(([, start]) => base64.startsWith(start)) ?? [];
  const source =
    isAddress && (!type || entry.startsWith(`data:${type};base64,`))
      ? entry
      : `data:${type ?? 'image/png'};base64,${base64}`;

  const image = new Image();
  await new Promise((done, fail) => {
    image.onload = done;
    image.onerror = () => fail(new Error('The picture cannot be decoded'));
    image.src = source;
  });
  const whole = { x: 0, y: 0, w: image.naturalWidth || 1024, h: image.naturalHeight || 768 };
  const meanColor = meanColorOf(image);
  if (type && !forPage) return { data: source, ratio: whole.w / whole.h, meanColor };

  const { x, y, w, h } = forPage ? contain(whole, PAGE.w / PAGE.h) : whole;
  const context = canvasOf(Math.max(1, w), Math.max(1, h));
  if (forPage) {
    // JPEG turns what is transparent black.
    context.fillStyle = '#fff';
    context.fillRect(0, 0, w, h);
  }
  context.drawImage(image, -x, -y, whole.w, whole.h);
  return { data: context.canvas.toDataURL(forPage ? 'image/jpeg' : 'image/png'), ratio: w / h, meanColor };
}
