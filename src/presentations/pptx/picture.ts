import { rgbToHex } from '../../domain/basics/colors';
import { box, contain, GRID, PAGE } from './geometry';

export interface Picture {
  bytes: Uint8Array;
  type: 'png' | 'jpeg';
  /** width to height */
  ratio: number;
  /** where it covers the page: its colour in each cell of `GRID`, which text over it is read against */
  cellColors: string[];
}

/** In a frame, translucent over the page, or as the page itself. */
export type PictureUse = 'frame' | 'veil' | 'page';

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

const wholeOf = ({ width, height }: ImageBitmap) => box(0, 0, width, height);
const pageCropOf = (image: ImageBitmap) => contain(wholeOf(image), PAGE.w / PAGE.h);

function cellColorsOf(image: ImageBitmap): string[] {
  const { columns, rows } = GRID;
  const { x, y, w, h } = pageCropOf(image);
  const context = canvasOf(columns, rows);
  // The default picks single pixels; this one averages them.
  context.imageSmoothingQuality = 'medium';
  context.drawImage(image, x, y, w, h, 0, 0, columns, rows);
  const { data } = context.getImageData(0, 0, columns, rows);
  return Array.from({ length: columns * rows }, (_, cell) =>
    rgbToHex([...data.slice(cell * 4, cell * 4 + 3)]),
  );
}

function redraw(image: ImageBitmap, forPage: boolean): Omit<Picture, 'cellColors'> {
  const { x, y, w, h } = forPage ? pageCropOf(image) : wholeOf(image);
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
 * by every reader, so it is cropped to the page's proportions first.
 */
export async function preparePicture(entry: string, use: PictureUse): Promise<Picture> {
  const forPage = use === 'page';
  const bytes = bytesOf(entry);
  const type = typeOf(bytes);
  const isAddress = entry.startsWith('data:image');
  const image = await (type || !isAddress ? createImageBitmap(new Blob([bytes])) : decodeAddress(entry));
  try {
    const picture =
      type && !forPage ? { bytes, type, ratio: image.width / image.height } : redraw(image, forPage);
    return { ...picture, cellColors: use === 'frame' ? [] : cellColorsOf(image) };
  } finally {
    image.close();
  }
}
