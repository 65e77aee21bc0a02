import { rgbToHex } from '../../domain/presentations/colors';
import { contain, PAGE } from './geometry';

export interface Picture {
  bytes: Uint8Array;
  type: 'png' | 'jpeg';
  /** width to height */
  ratio: number;
  /** what text that lies over it is read against */
  meanColor: string;
}

function bytesOf(entry: string): Uint8Array<ArrayBuffer> {
  const base64 = entry.slice(entry.indexOf(',') + 1);
  // Several times quicker, where the browser has it.
  const { fromBase64 } = Uint8Array as { fromBase64?(text: string): Uint8Array<ArrayBuffer> };
  if (fromBase64) return fromBase64(base64);
  const text = atob(base64);
  const bytes = new Uint8Array(text.length);
  for (let at = 0; at < text.length; at++) bytes[at] = text.charCodeAt(at);
  return bytes;
}

/** Services mislabel their pictures, so the first bytes decide. */
function typeOf([first, second]: Uint8Array): Picture['type'] | undefined {
  if (first === 0x89 && second === 0x50) return 'png';
  return first === 0xff && second === 0xd8 ? 'jpeg' : undefined;
}

/** An element also reads what a bitmap can't be made of, such as SVG. */
async function decodeAddress(address: string): Promise<ImageBitmap> {
  const image = Object.assign(new Image(), { src: address });
  await image.decode();
  return createImageBitmap(image);
}

function canvasOf(width: number, height: number): CanvasRenderingContext2D {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  return canvas.getContext('2d', { willReadFrequently: true })!;
}

function meanColorOf(image: ImageBitmap): string {
  const side = 8;
  const context = canvasOf(side, side);
  context.drawImage(image, 0, 0, side, side);
  const mean = [0, 0, 0];
  context.getImageData(0, 0, side, side).data.forEach((value, index) => {
    if (index % 4 < 3) mean[index % 4] += value / side ** 2;
  });
  return rgbToHex(mean);
}

function redraw(image: ImageBitmap, forPage: boolean): Omit<Picture, 'meanColor'> {
  const whole = { x: 0, y: 0, w: image.width, h: image.height };
  const { x, y, w, h } = forPage ? contain(whole, PAGE.w / PAGE.h) : whole;
  const type = forPage ? 'jpeg' : 'png';
  const context = canvasOf(Math.max(1, w), Math.max(1, h));
  // JPEG turns what is transparent black.
  context.fillStyle = forPage ? 'white' : 'transparent';
  context.fillRect(0, 0, w, h);
  context.drawImage(image, -x, -y);
  return { bytes: bytesOf(context.canvas.toDataURL(`image/${type}`)), type, ratio: w / h };
}

/**
 * Makes a stored picture fit for the file; rejects when it can't be decoded. A page's background is stretched
 * by every reader, so `forPage` crops it to the page's proportions first.
 */
export async function preparePicture(entry: string, forPage = false): Promise<Picture> {
  const bytes = bytesOf(entry);
  const type = typeOf(bytes);
  const isAddress = entry.startsWith('data:image');
  const image = await (type || !isAddress ? createImageBitmap(new Blob([bytes])) : decodeAddress(entry));
  try {
    const picture =
      type && !forPage ? { bytes, type, ratio: image.width / image.height } : redraw(image, forPage);
    return { ...picture, meanColor: meanColorOf(image) };
  } finally {
    image.close();
  }
}
