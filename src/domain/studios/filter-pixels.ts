import { type FilterValues, filterValues } from './clips';

const sameForAllChannels = (mix: number[]) => [mix, mix, mix];
const GRAY = sameForAllChannels([0.2126, 0.7152, 0.0722, 0]);

/** What a filter blends a pixel's red, green and blue with: a mix of the three and a constant. */
const BLENDED_WITH: Record<keyof FilterValues, number[][]> = {
  brightness: sameForAllChannels([0, 0, 0, 0]),
  contrast: sameForAllChannels([0, 0, 0, 127.5]),
  saturate: GRAY,
  grayscale: GRAY,
  sepia: [
    [0.393, 0.769, 0.189, 0],
    [0.349, 0.686, 0.168, 0],
    [0.272, 0.534, 0.131, 0],
  ],
};

/** Does to RGBA pixels what `filterChain` asks of a canvas. */
export function filterPixels(pixels: Uint8ClampedArray, values: FilterValues): void {
  for (const [name, neutral] of Object.entries(filterValues()) as [keyof FilterValues, number][]) {
    if (values[name] === neutral) continue;
    const kept = neutral ? values[name] / 100 : 1 - values[name] / 100;
    const [[a, b, c, d], [e, f, g, h], [i, j, k, l]] = BLENDED_WITH[name].map((mix, channel) =>
      mix.map((share, source) => share * (1 - kept) + (source === channel ? kept : 0)),
    );
    for (let at = 0; at < pixels.length; at += 4) {
      const red = pixels[at];
      const green = pixels[at + 1];
      const blue = pixels[at + 2];
      pixels[at] = a * red + b * green + c * blue + d;
      pixels[at + 1] = e * red + f * green + g * blue + h;
      pixels[at + 2] = i * red + j * green + k * blue + l;
    }
  }
}
