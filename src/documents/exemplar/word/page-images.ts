import { elementToCanvas } from '../../../ui/print/picture';

export interface PageImage {
  png: Blob;
  width: number;
  height: number;
}

/** A4 in CSS pixels, drawn twice as fine. */
const WIDTH = 794;
const HEIGHT = 1123;
const SCALE = 2;

/** An iPhone gives a blank canvas beyond 16 million points, and each call of the renderer copies the page. */
const PAGES_AT_ONCE = 3;

/** The background is white, so a canvas that the browser could not allocate shows as a clear corner. */
function assertDrawn(canvas: HTMLCanvasElement): void {
  const isDrawn = canvas.width && canvas.height && canvas.getContext('2d')?.getImageData(0, 0, 1, 1).data[3];
  if (!isDrawn) throw new Error('The canvas is empty');
}

/** Frees the pixels now; Safari counts them until the next garbage collection. */
function release(canvas: HTMLCanvasElement): void {
  canvas.width = 0;
  canvas.height = 0;
}

async function slice(stretch: HTMLCanvasElement, top: number): Promise<PageImage> {
  const size = { width: WIDTH * SCALE, height: Math.min(HEIGHT * SCALE, stretch.height - top) };
  const canvas = Object.assign(document.createElement('canvas'), size);
  try {
    canvas.getContext('2d')?.drawImage(stretch, 0, -top);
    assertDrawn(canvas);
    const png = await new Promise<Blob | null>(done => canvas.toBlob(done, 'image/png'));
    if (!png) throw new Error('A page could not be encoded');
    return { png, ...size };
  } finally {
    release(canvas);
  }
}

/**
 * The renderer spends its time on every element that it copies, also outside the stretch that it draws. Blocks with
 * a fixed height can be copied empty there without moving anything. Answers those outside a stretch.
 */
function pinBlocks(copy: HTMLElement): (from: number, to: number) => Set<Element | null> {
  const blocks = [...copy.querySelectorAll<HTMLElement>('.ex-cover, .ex-notice, .ex-box, td')];
  const heights = blocks.map(block => block.getBoundingClientRect().height);
  for (const [index, block] of blocks.entries()) block.style.height = `${heights[index]}px`;
  return (from, to) => {
    const origin = copy.getBoundingClientRect().top;
    return new Set(
      blocks.filter(block => {
        const { top, bottom } = block.getBoundingClientRect();
        return bottom - origin < from || top - origin > to;
      }),
    );
  };
}

/** Lays a copy of the document out at the width of A4 and cuts it at the height of A4. */
export async function renderExemplarToPageImages(
  copy: HTMLElement,
  onPage: (page: number, count: number) => void,
): Promise<PageImage[]> {
  const holder = document.createElement('div');
  holder.className = 'exemplar-export';
  holder.setAttribute('aria-hidden', 'true');
  holder.append(copy);
  document.body.append(holder);
  try {
    const blocksOutside = pinBlocks(copy);
    const total = Math.ceil(copy.getBoundingClientRect().height);
    const pages: PageImage[] = [];
    for (let y = 0; y < total; y += HEIGHT * PAGES_AT_ONCE) {
      onPage(pages.length + 1, Math.ceil(total / HEIGHT));
      const height = Math.min(HEIGHT * PAGES_AT_ONCE, total - y);
      const outside = blocksOutside(y, y + height);
      const stretch = await elementToCanvas(copy, {
        y,
        height,
        width: WIDTH,
        windowWidth: WIDTH,
        scale: SCALE,
        backgroundColor: '#ffffff',
        useCORS: true,
        ignoreElements: node =>
          outside.has(node.parentElement) || (node.parentElement === document.body && node !== holder),
      });
      try {
        assertDrawn(stretch);
        for (let top = 0; top < stretch.height; top += HEIGHT * SCALE) pages.push(await slice(stretch, top));
      } finally {
        release(stretch);
      }
    }
    return pages;
  } finally {
    holder.remove();
  }
}
