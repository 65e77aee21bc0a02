import { jsPDF } from 'jspdf';

/** A picture as a PDF holds it: deflated rows of red, green and blue, each led by its PNG filter type. */
type DeflatedPicture = Uint8Array & { width: number; height: number };

// The writer takes a PNG apart and compresses it anew in JavaScript, which costs a second a page. This picture
// format, added through its plug-in interface, takes rows that the browser has compressed already.
Object.assign(jsPDF.API, {
  processDEFLATED(data: DeflatedPicture, index: number, alias: string) {
    const { width, height } = data;
    let binary = '';
    for (let at = 0; at < data.length; at += 8192)
      binary += String.fromCharCode(...data.subarray(at, at + 8192));
    return {
      index,
      alias,
      width,
      height,
      data: binary,
      colorSpace: 'DeviceRGB',
      bitsPerComponent: 8,
      filter: 'FlateDecode',
      decodeParameters: `/Predictor 12 /Colors 3 /BitsPerComponent 8 /Columns ${width}`,
    };
  },
});

const UP_FILTER = 2;

/** Each pixel as its difference from the one above, which makes a background all but nothing. */
function filteredRows({ width, height, data: rgba }: ImageData): Uint8Array<ArrayBuffer> {
  const pixels = new Uint32Array(rgba.buffer);
  const rowLength = 1 + 3 * width;
  const rows = new Uint8Array(height * rowLength);
  for (let y = 0; y < height; y++) {
    rows[y * rowLength] = UP_FILTER;
    for (let pixel = y * width; pixel < (y + 1) * width; pixel++) {
      if (y > 0 && pixels[pixel] === pixels[pixel - width]) continue;
      for (let channel = 0; channel < 3; channel++) {
        const above = y > 0 ? rgba[4 * (pixel - width) + channel] : 0;
        rows[y + 1 + 3 * pixel + channel] = rgba[4 * pixel + channel] - above;
      }
    }
  }
  return rows;
}

async function deflate(picture: HTMLCanvasElement): Promise<DeflatedPicture> {
  const { width, height } = picture;
  const rows = filteredRows(picture.getContext('2d')!.getImageData(0, 0, width, height));
  const { readable, writable } = new CompressionStream('deflate');
  const writer = writable.getWriter();
  const [deflated] = await Promise.all([
    new Response(readable).arrayBuffer(),
    writer.write(rows),
    writer.close(),
  ]);
  return Object.assign(new Uint8Array(deflated), { width, height });
}

/** Adds a page of its true paper size, filled by an opaque picture. Without a `pdf`, begins one. */
export async function addPicturePage(
  pdf: jsPDF | undefined,
  picture: HTMLCanvasElement,
  { width, height }: { width: number; height: number },
): Promise<jsPDF> {
  const format = [width, height];
  const orientation = width > height ? 'landscape' : 'portrait';
  const file =
    pdf?.addPage(format, orientation) ??
    new jsPDF({ unit: 'px', hotfixes: ['px_scaling'], format, orientation });
  const alias = `page-${file.getNumberOfPages()}`;
  // Without 'FAST' the writer leaves a PNG uncompressed, at 10 MB a page.
  return typeof CompressionStream === 'undefined'
    ? file.addImage(picture.toDataURL('image/png'), 'PNG', 0, 0, width, height, alias, 'FAST')
    : file.addImage(await deflate(picture), 'DEFLATED', 0, 0, width, height, alias);
}
