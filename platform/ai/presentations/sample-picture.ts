/*
 * Draws a PNG without an image library. The hash of the prompt gives two colors, which blend from
 * the top left corner to the bottom right behind block letters, so the same prompt gives the same
 * picture. `samplePicture` fills the raw rows, and `chunk` wraps each section of the file.
 */
import { createHash } from 'node:crypto';
import { crc32, deflateSync } from 'node:zlib';

const [WIDTH, HEIGHT] = [1024, 768];
const DOT = 20;

const LETTERING = [
  ' ####  ###  #   # ####  #     #####',
  '#     #   # ## ## #   # #     #    ',
  '#     #   # # # # #   # #     #    ',
  ' ###  ##### # # # ####  #     #### ',
  '    # #   # #   # #     #     #    ',
  '    # #   # #   # #     #     #    ',
  '####  #   # #   # #     ##### #####',
];
/**
 * The lettering is 35 dots wide and 7 high: (1024 - 700) / 2 = 162 and (768 - 140) / 2 = 314.
 */
const LEFT = (WIDTH - LETTERING[0].length * DOT) / 2;
const TOP = (HEIGHT - LETTERING.length * DOT) / 2;

function chunk(type: string, data: Buffer): Buffer {
  const chunk = Buffer.alloc(data.length + 12);
  chunk.writeUInt32BE(data.length);
  chunk.write(type, 4);
  data.copy(chunk, 8);
  // The checksum covers the type and the data, but neither the length before them nor its own four
  // bytes.
  chunk.writeUInt32BE(crc32(chunk.subarray(4, -4)), data.length + 8);
  return chunk;
}

/** A PNG of a gradient that the prompt chooses, lettered SAMPLE. */
export function samplePicture(prompt: string): Buffer {
  // Values run from 40 to 210, so the white letters stand out on any gradient. Only the first six
  // are used, three for each color.
  const colors = [...createHash('sha1').update(prompt).digest()].map(value => 40 + (value * 170) / 255);
  // Each row begins with its filter byte, 0.
  const rowLength = 1 + WIDTH * 3;
  const rows = Buffer.alloc(HEIGHT * rowLength);
  for (let y = 0; y < HEIGHT; y++) {
    // Above and below the lettering this is undefined, and the row is plain gradient.
    const letters = LETTERING[Math.floor((y - TOP) / DOT)];
    for (let x = 0; x < WIDTH; x++) {
      const share = (x + y) / (WIDTH + HEIGHT);
      const isLetter = letters?.[Math.floor((x - LEFT) / DOT)] === '#';
      for (let channel = 0; channel < 3; channel++) {
        rows[y * rowLength + 1 + x * 3 + channel] = isLetter
          ? 255
          : colors[channel] * (1 - share) + colors[channel + 3] * share;
      }
    }
  }
  // Eight bits for each of red, green and blue.
  const header = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 2, 0, 0, 0]);
  header.writeUInt32BE(WIDTH);
  header.writeUInt32BE(HEIGHT, 4);
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}
