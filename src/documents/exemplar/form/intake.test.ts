/*
 * Tests the way of an attached file from upload to request, on the real markup and with files made
 * on the spot. Most cases hand files to the upload function and then look at two results: the
 * cards in the list and the payload that the form would send. The attachments are shared state, so
 * they are cleared before each test.
 */
import { jsPDF } from 'jspdf';
import JSZip from 'jszip';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MEBIBYTE } from '../../../domain/documents/reference-files';
import { shownText } from '../../../testing/generators';
import { showScreen } from '../../../testing/screen';
import { byId } from '../../../ui/elements';
import markup from '../exemplar.html?markup';
import { clearAllNotesFiles } from './attached-files';
import { buildExemplarPayload } from './form';
import { handleMultipleFilesUpload, imagesRead } from './intake';

/**
 * The bytes are all zero and form no real picture, so only the size, type and name matter. The
 * underscore in the name shows up as a space in the caption.
 */
const image = (size: number) => new File([new Uint8Array(size)], 'a_b.png', { type: 'image/png' });

/**
 * A new `jsPDF` document already has its first page. That page stays blank and the loop labels the
 * others, so `pdf(1)` has no text at all, like a scan.
 */
function pdf(pages: number): ArrayBuffer {
  const file = new jsPDF();
  for (let page = 2; page <= pages; page++) file.addPage().text(`P${page}`, 10, 10);
  return file.output('arraybuffer');
}

async function zip(files: Record<string, string | ArrayBuffer>): Promise<File> {
  const archive = new JSZip();
  for (const [path, content] of Object.entries(files)) archive.file(path, content);
  return new File([await archive.generateAsync({ type: 'blob' })], 'pack.zip');
}

beforeEach(() => {
  // The screen has to stand before the files are cleared, because clearing redraws the list in it.
  showScreen(markup);
  clearAllNotesFiles();
});
afterEach(() => vi.restoreAllMocks());

it('reads 40 pages of a PDF, and 20 of one inside an archive', { timeout: 90_000 }, async () => {
  // The hidden file and the picture must leave no trace in the text, and the spaces around Hello
  // are trimmed.
  const archive = await zip({ 'a.txt': ' Hello ', '.hidden.txt': 'No', 'b.png': 'No', 'c.pdf': pdf(50) });
  await handleMultipleFilesUpload([new File([pdf(50)], 'long.PDF'), archive]);
  const [alone, packed] = buildExemplarPayload().attachedFiles;
  // Page 1 is blank and gets no heading, yet the next one is still called page 2. Both PDFs have
  // 50 pages, so the last label shows where reading stopped.
  expect(alone.content).toMatch(/^\[Page 2\]\nP2\n\n.*\[Page 40\]\nP40$/s);
  expect(packed.content).toMatch(/^=== File: a.txt ===\nHello\n\n=== File: c.pdf ===\nP2\nP3\n.*\nP20$/s);
});

// The `<b>` in a name must appear as text and not as markup. In the last case one damaged entry
// fails the archive, although the entry before it is fine.
it.each([
  [async () => new File([pdf(1)], 'scan.pdf'), 'No readable text extracted from document'],
  [async () => new File(['x'], 'old.doc'), 'Legacy .doc files cannot be read'],
  [async () => new File(['x'], '<b>.gif', { type: 'image/gif' }), 'Unsupported file type: .gif.'],
  [() => zip({ '__MACOSX/a.txt': 'x' }), 'ZIP archive is empty'],
  [() => zip({ 'a.txt': 'Fine', 'b.pdf': 'Damaged' }), 'Invalid PDF'],
])('names a file that it cannot read, and never sends it (%#)', async (make, message) => {
  const file = await make();
  await handleMultipleFilesUpload([file]);
  expect(shownText('notes-file-list')).toContain(file.name);
  expect(shownText('notes-file-list')).toContain(message);
  expect(buildExemplarPayload().attachedFiles).toEqual([]);
});

it('says of which document the AI reads only a part', async () => {
  // The long text has 3000 words, or 14,999 characters once it is trimmed. The short one gives the
  // contrast in the same list.
  await handleMultipleFilesUpload(['a', 'word '.repeat(3000)].map(text => new File([text], 'a.txt')));
  const [short, long] = byId('notes-file-list').querySelectorAll('.file-ready');
  expect(short.textContent).toMatch(/Ready for AI reading$/);
  expect(long.textContent).toMatch(/Ready for AI reading: only its beginning and a later part$/);
});

it('sends no file that is still being read, and a removed one stays gone', async () => {
  // Not awaited: the entry is listed before the function first waits, so the card can be checked
  // at once.
  const reading = handleMultipleFilesUpload([new File(['Text'], 'a.txt')]);
  expect(shownText('notes-file-list')).toContain('Processing...');
  expect(buildExemplarPayload().attachedFiles).toEqual([]);
  // Removal doesn't stop the reading. The result goes into an entry that is in no list, and the
  // later redraws must not bring its card back.
  byId('notes-file-list').querySelector('button')!.click();
  await reading;
  expect(byId('notes-attached-files-container').hidden).toBe(true);
});

it('makes a phone’s photo smaller, and keeps a page of a textbook readable', async () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 });
  const noise = new ImageData(4000, 3000);
  // Every fourth byte is the opacity and stays at 255. The rest is noise, which compresses badly
  // and so takes the PNG over 2 MB.
  for (let at = 0; at < noise.data.length; at++) noise.data[at] = at % 4 === 3 ? 255 : Math.random() * 60;
  canvas.getContext('2d')!.putImageData(noise, 0, 0);
  const photo = await new Promise<Blob | null>(done => canvas.toBlob(done, 'image/png'));
  // `imagesRead` is replaced before this call first waits, so the line below already waits for
  // this photo.
  void handleMultipleFilesUpload([new File([photo!], 'page.png', { type: 'image/png' })]);
  // What a request made at once waits for.
  await imagesRead;
  const [{ mimeType, data }] = buildExemplarPayload().images;
  const sent = Object.assign(new Image(), { src: `data:${mimeType};base64,${data}` });
  await sent.decode();
  // Both sides are halved, so the photo keeps its proportions.
  expect([photo!.size > 2 * MEBIBYTE, mimeType, sent.naturalWidth, sent.naturalHeight]).toEqual([
    true,
    'image/jpeg',
    2000,
    1500,
  ]);
});

it('takes images of up to 2 MB, and asks beyond 8 MB in all', async () => {
  const alert = vi.spyOn(window, 'alert').mockReturnValue();
  const confirm = vi.spyOn(window, 'confirm').mockReturnValue(false);
  // The first image is one byte too large and gets the alert. The next four make exactly 8 MB,
  // which needs no question. The last single byte goes beyond that, and the mocked refusal keeps
  // it out.
  await handleMultipleFilesUpload([image(2 * MEBIBYTE + 1), ...Array(4).fill(image(2 * MEBIBYTE)), image(1)]);
  expect(alert.mock.calls).toEqual([['"a_b.png" is too large (max 2 MB per image).']]);
  expect(confirm).toHaveBeenCalledOnce();
  expect(buildExemplarPayload().images.map(({ caption }) => caption)).toEqual(Array(4).fill('a b'));
});
