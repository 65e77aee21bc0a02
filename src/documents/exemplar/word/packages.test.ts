import JSZip from 'jszip';
import { expect, it } from 'vitest';
import { buildImageBasedDocx } from './packages';
import { renderExemplarToPageImages } from './page-images';

it.each([
  [1123, [2246]],
  [1124, [2246, 2]],
  [3400, [2246, 2246, 2246, 62]],
])('cuts a document of %i px into pages', async (height, heights) => {
  const paper = document.createElement('div');
  paper.style.height = `${height}px`;
  const pages = await renderExemplarToPageImages(paper, () => {});
  expect(pages.map(page => page.height)).toEqual(heights);
  expect(paper.isConnected).toBe(false);
});

it('packs well-formed parts, with each picture at its own proportion', async () => {
  const pages = [2246, 2].map(height => ({ png: new Blob(['png']), width: 1588, height }));
  const archive = await JSZip.loadAsync(await buildImageBasedDocx(pages));
  const read = async (path: string) =>
    new DOMParser().parseFromString(await archive.file(path)!.async('string'), 'text/xml');
  for (const { name } of archive.file(/\.(xml|rels)$/)) {
    expect((await read(name)).querySelector('parsererror'), name).toBeNull();
  }
  const values = async (path: string, tag: string, name: string) =>
    [...(await read(path)).querySelectorAll(tag)].map(node => node.getAttribute(name));
  expect(await values('word/document.xml', 'extent', 'cy')).toEqual(['10692983', '9522']);
  const targets = await values('word/_rels/document.xml.rels', 'Relationship', 'Target');
  expect(archive.file(/\.png$/).map(({ name }) => name)).toEqual(targets.map(target => `word/${target}`));
});
