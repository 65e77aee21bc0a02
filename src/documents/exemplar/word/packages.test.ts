/*
 * Checks the page pictures and the packages made from them. The first two tests lay out real
 * elements, let renderExemplarToPageImages draw them, and read single pixels back, so they need a
 * browser with layout and canvas. The last one unzips a package and compares its parts with each
 * other.
 */
import JSZip from 'jszip';
import { expect, it } from 'vitest';
import { buildImageBasedDocx } from './packages';
import { type PageImage, renderExemplarToPageImages } from './page-images';

/** Whether the document's black blocks show at these heights of a page, in CSS pixels. */
async function blackAt({ png }: PageImage, ...heights: number[]): Promise<boolean[]> {
  // An A4 page of 794 by 1123 CSS pixels, drawn at twice the scale.
  const canvas = new OffscreenCanvas(1588, 2246).getContext('2d')!;
  canvas.drawImage(await createImageBitmap(png), 0, 0);
  // Heights are doubled to reach canvas pixels. A red value of 0 means black, as white has 255.
  return heights.map(height => canvas.getImageData(10, height * 2, 1, 1).data[0] === 0);
}

// A page has room for 1123 - 2 * 48 = 1027 pixels, which the first block fills exactly. Ten blocks
// of 100 fit on the second, and the eleventh would end at 1100, so it moves on. The third page
// takes that block and 927 pixels of the tall one, and the last page the other 573.
it('ends its pages between blocks, and leaves the margins of a sheet white', async () => {
  const paper = document.createElement('div');
  for (const height of [1027, ...Array(11).fill(100), 1500]) {
    const block = document.createElement('div');
    block.style.cssText = `height: ${height}px; background: #000`;
    paper.append(block);
  }
  const pages = await renderExemplarToPageImages(paper, () => {});
  expect(pages.map(({ width, height }) => [width, height])).toEqual(Array(4).fill([1588, 2246]));
  // The margins end at 48 and begin at 1075, so 46 and 1077 test them from outside, 50 and 1073
  // from inside. The ten blocks end at 48 + 1000 = 1048, between 1045 and 1060.
  const shown = await Promise.all(pages.map(page => blackAt(page, 46, 50, 1045, 1060, 1073, 1077)));
  const whole = [false, true, true, true, true, false];
  // The second page has ten blocks, the third begins with the eleventh, and a tall one is split.
  expect(shown).toEqual([
    whole,
    [false, true, true, false, false, false],
    whole,
    [false, true, false, false, false, false],
  ]);
  expect(paper.isConnected).toBe(false);
});

// Each heading is kept with the text below it, a pair of 40 pixels. The pair from 1020 to 1060
// crosses the limit of 1027, so the page ends at 1020 and is still black at 1000.
it('fills its pages also where short headings follow each other closely', async () => {
  const paper = document.createElement('div');
  paper.style.cssText = 'background: #000; color: #000; line-height: 20px';
  paper.innerHTML = `<div style="height: 300px"></div>${'<h4 style="margin: 0">Title</h4><p style="margin: 0">Text</p>'.repeat(40)}`;
  const [first] = await renderExemplarToPageImages(paper, () => {});
  expect(await blackAt(first, 50, 1000)).toEqual([true, true]);
});

it('packs well-formed parts, with each picture at its own proportion', async () => {
  const pages = [2246, 2].map(height => ({ png: new Blob(['png']), width: 1588, height }));
  const archive = await JSZip.loadAsync(await buildImageBasedDocx(pages));
  const read = async (path: string) =>
    new DOMParser().parseFromString(await archive.file(path)!.async('string'), 'text/xml');
  // DOMParser doesn't throw on malformed XML but answers a document with a parsererror element.
  for (const { name } of archive.file(/\.(xml|rels)$/)) {
    expect((await read(name)).querySelector('parsererror'), name).toBeNull();
  }
  const values = async (path: string, tag: string, name: string) =>
    [...(await read(path)).querySelectorAll(tag)].map(node => node.getAttribute(name));
  expect(await values('word/document.xml', 'extent', 'cy')).toEqual(['10692983', '9522']);
  const targets = await values('word/_rels/document.xml.rels', 'Relationship', 'Target');
  expect(archive.file(/\.png$/).map(({ name }) => name)).toEqual(targets.map(target => `word/${target}`));
});
