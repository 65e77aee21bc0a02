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

/** White above and below: printers don't reach a sheet's edge. The document brings its own sides. */
const MARGIN = 48;
const ROOM = HEIGHT - 2 * MARGIN;

/** The height up to which a block is never split over two pages. */
const UNSPLIT_HEIGHT = 260;

/** The height above the signatures that stays on their page. */
const HEIGHT_WITH_SIGNATURES = 60;

/** A page that would end higher than this breaks a block rather than stay so empty. */
const FULL_ENOUGH = (2 / 3) * ROOM;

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

/** One A4 page from a drawn stretch; both offsets are those of the stretch. */
async function drawPage(stretch: HTMLCanvasElement, from: number, to: number): Promise<PageImage> {
  const size = { width: WIDTH * SCALE, height: HEIGHT * SCALE };
  const canvas = Object.assign(document.createElement('canvas'), size);
  try {
    const context = canvas.getContext('2d')!;
    context.fillStyle = '#fff';
    context.fillRect(0, 0, size.width, size.height);
    const drawnSize = [size.width, (to - from) * SCALE] as const;
    context.drawImage(stretch, 0, from * SCALE, ...drawnSize, 0, MARGIN * SCALE, ...drawnSize);
    const png = await new Promise<Blob | null>(done => canvas.toBlob(done, 'image/png'));
    if (!png) throw new Error('A page could not be encoded');
    return { png, ...size };
  } finally {
    release(canvas);
  }
}

type Extent = Pick<DOMRect, 'top' | 'bottom'>;

const HEADINGS = 'h3, h4, .ex-bar, .ex-banner, .ex-band, p.ex-caption';

/** What no page should end within: low blocks, headings with the first line below them, and each line of text. */
function unbrokenParts(copy: HTMLElement): { blocks: Extent[]; lines: Extent[] } {
  const origin = copy.getBoundingClientRect().top;
  const onPaper = (top: number, bottom: number) => ({ top: top - origin, bottom: bottom - origin });
  const blocks = [...copy.querySelectorAll('*')].flatMap(element => {
    const { top, bottom, height } = element.getBoundingClientRect();
    const above = element.matches('.ex-signatures') ? HEIGHT_WITH_SIGNATURES : 0;
    return height <= UNSPLIT_HEIGHT ? onPaper(top - above, bottom) : [];
  });

  const lines: Extent[] = [];
  const range = document.createRange();
  const texts = document.createTreeWalker(copy, NodeFilter.SHOW_TEXT);
  let headingsTop: number | undefined;
  while (texts.nextNode()) {
    range.selectNode(texts.currentNode);
    const lineBoxes = [...range.getClientRects()].map(({ top, bottom }) => onPaper(top, bottom));
    if (!texts.currentNode.textContent!.trim() || !lineBoxes.length) continue;
    lines.push(...lineBoxes);
    if (texts.currentNode.parentElement!.closest(HEADINGS)) headingsTop ??= lineBoxes[0].top;
    else if (headingsTop !== undefined) {
      blocks.push({ top: headingsTop, bottom: lineBoxes[0].bottom });
      headingsTop = undefined;
    }
  }
  return { blocks, lines };
}

/** The lowest place above `lowest` that splits none of the parts. */
function endAbove(lowest: number, parts: Extent[]): number {
  let end = lowest;
  // A pixel's slack: neighbours share their border, and need not begin on a whole pixel.
  const partsCutByEnd = () => parts.filter(({ top, bottom }) => top < end - 1 && bottom > end + 1);
  for (let cutParts = partsCutByEnd(); cutParts.length; cutParts = partsCutByEnd())
    end = Math.floor(Math.min(...cutParts.map(({ top }) => top)));
  return end;
}

/** Where the pages begin, and where the last one ends. */
function pageBreaks(copy: HTMLElement): number[] {
  const { blocks, lines } = unbrokenParts(copy);
  const total = Math.ceil(copy.getBoundingClientRect().height);
  const breaks = [0];
  for (let start = 0; start < total; breaks.push(start)) {
    const lowest = start + ROOM;
    if (lowest >= total) start = total;
    else {
      const ends = [[...blocks, ...lines], lines, []].map(parts => endAbove(lowest, parts));
      start = ends.find(end => end >= start + FULL_ENOUGH)!;
    }
  }
  return breaks;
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

/** Lays a copy of the document out at the width of A4, and breaks it between lines and rows. */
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
    const breaks = pageBreaks(copy);
    const count = breaks.length - 1;
    const pages: PageImage[] = [];
    while (pages.length < count) {
      onPage(pages.length + 1, count);
      const [y, ...ends] = breaks.slice(pages.length, pages.length + PAGES_AT_ONCE + 1);
      const height = ends.at(-1)! - y;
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
        let from = 0;
        for (const end of ends) {
          pages.push(await drawPage(stretch, from, end - y));
          from = end - y;
        }
      } finally {
        release(stretch);
      }
    }
    return pages;
  } finally {
    holder.remove();
  }
}
