/*
 * Builds small PDF, Word and ZIP files in memory and checks what the readers make of them. Text
 * encodings and the old Word format are given as bare bytes instead. The tests share no state, so
 * their order is free.
 */
import { Document, Packer, Paragraph, TextRun } from 'docx';
import { jsPDF } from 'jspdf';
import JSZip from 'jszip';
import { expect, it } from 'vitest';
import { archiveEntries, pdfPages, plainText, wordText } from './file-text';

it('reads a PDF page by page, up to the limit', async () => {
  const pdf = new jsPDF()
    .text('Niño', 10, 10)
    .addPage()
    .addPage()
    .text('Third', 10, 10)
    .output('arraybuffer');
  expect(await pdfPages(pdf)).toEqual(['Niño', '', 'Third']);
  // Reads the same buffer a second time, which works because `openPdf` hands the library a copy.
  expect(await pdfPages(pdf, 1)).toEqual(['Niño']);
});

// In the third row 0xf1 followed by 0x6f is invalid UTF-8, so the strict decoding throws and
// windows-1252 takes over.
it.each([
  ['UTF-8', [0xc3, 0xb1, 0x6f]],
  ['UTF-8 with a mark', [0xef, 0xbb, 0xbf, 0xc3, 0xb1, 0x6f]],
  ['one byte for each letter', [0xf1, 0x6f]],
  ['two bytes', [0xff, 0xfe, 0xf1, 0, 0x6f, 0]],
  ['two bytes, the higher one first', [0xfe, 0xff, 0, 0xf1, 0, 0x6f]],
])('reads a text file in %s', (_encoding, bytes) => {
  expect(plainText(new Uint8Array(bytes).buffer)).toBe('ño');
});

it('reads a Word file inside an archive', async () => {
  const word = await Packer.toBlob(new Document({ sections: [{ children: [new Paragraph('Mabuhay')] }] }));
  const archive = await new JSZip().file('week 1/plan.docx', word).generateAsync({ type: 'arraybuffer' });
  const entries = await archiveEntries(archive);
  expect(entries.map(({ path }) => path)).toEqual(['week 1/plan.docx']);
  expect((await wordText(await entries[0].bytes())).trim()).toBe('Mabuhay');
});

it('keeps the line breaks and tabs within a paragraph of a Word file', async () => {
  const runs = [new TextRun('Why?'), new TextRun({ text: 'A.\tRain', break: 1 }), new TextRun(' falls')];
  const word = new Document({
    sections: [{ children: [new Paragraph({ children: runs }), new Paragraph('End')] }],
  });
  const bytes = await (await Packer.toBlob(word)).arrayBuffer();
  // The break becomes `\n`, and each paragraph adds `\n\n`, the last one too.
  expect(await wordText(bytes)).toBe('Why?\nA.\tRain falls\n\nEnd\n\n');
});

it.each([pdfPages, wordText, archiveEntries])('refuses a damaged file', async read => {
  await expect(read(await new Blob(['not that kind of file']).arrayBuffer())).rejects.toThrow();
});

it('tells an old Word file from a damaged one', async () => {
  // No name is passed, so the first four bytes alone must give the format away.
  const old = new Uint8Array([0xd0, 0xcf, 0x11, 0xe0, 0xa1, 0xb1]).buffer;
  await expect(wordText(old)).rejects.toThrow('Save it as .docx first.');
});
