/*
 * Checks how links that people paste are turned into addresses for a frame. Some tests settle
 * which links pass as web addresses and which YouTube id is found in a text. Others take Drive and
 * OneDrive links through the converters for documents and videos, which share the OneDrive rules
 * but treat some Drive links differently. A link that a converter has no rule for comes back
 * unchanged.
 */
import { expect, test } from 'vitest';
import {
  convertDocumentToEmbed,
  convertGoogleDriveToEmbed,
  convertVideoToEmbed,
  documentFrameAddress,
  extractYouTubeId,
  safeAddress,
  withInlinePlayback,
  youTubeVideoId,
} from './links';

// The URL parser drops the line break inside "java\nscript:", so the scheme is still recognised
// and refused. A bare id, an address without a scheme and an empty text don't parse at all.
test.each([
  'javascript:alert(1)',
  ' java\nscript:alert(1)',
  'data:text/html,<script>1</script>',
  'dQw4w9WgXcQ',
  '//evil.example/x',
  '',
  null,
])('%j is no address', link => {
  expect(safeAddress(link)).toBeNull();
});

test('web addresses pass as they were typed', () => {
  // Only the blanks around the link go. The parsed form, with "%20" for the inner blank, serves
  // for the check alone.
  expect(safeAddress(' https://example.com/a b ')).toBe('https://example.com/a b');
  expect(safeAddress('HTTP://example.com')).toBe('HTTP://example.com');
});

// The forms are tried in a fixed order, so the watch link wins although an embed link stands
// before it. "v" has to follow the question mark directly; otherwise the whole link comes back.
test.each([
  ['aB3-xY_7890', 'aB3-xY_7890'],
  ['https://www.youtube.com/watch?v=aB3-xY_7890&t=30s', 'aB3-xY_7890'],
  ['https://youtu.be/aB3-xY_7890?si=abc', 'aB3-xY_7890'],
  ['https://www.youtube.com/embed/aB3-xY_7890#x', 'aB3-xY_7890'],
  ['https://www.youtube.com/v/aB3-xY_7890', 'aB3-xY_7890'],
  ['youtube.com/embed/first youtube.com/watch?v=second', 'second'],
  [
    'https://www.youtube.com/watch?list=1&v=aB3-xY_7890',
    'https://www.youtube.com/watch?list=1&v=aB3-xY_7890',
  ],
  ['aB3-xY_78901', 'aB3-xY_78901'],
])('the YouTube id of %s', (link, id) => {
  expect(extractYouTubeId(link)).toBe(id);
});

test.each([
  'M7lc1UVf-VE',
  'https://www.youtube.com/shorts/M7lc1UVf-VE?feature=share',
  'https://youtube.com/live/M7lc1UVf-VE?si=abc',
  'https://www.youtube.com/watch?app=desktop&v=M7lc1UVf-VE&t=3',
  'Panoorin: https://youtu.be/M7lc1UVf-VE po',
  '<iframe src="https://www.youtube-nocookie.com/embed/M7lc1UVf-VE" title="YouTube"></iframe>',
])('the video of %s plays', link => {
  expect(youTubeVideoId(link)).toBe('M7lc1UVf-VE');
});

const drive = 'https://drive.google.com';
const preview = `${drive}/file/d/ABC123/preview`;

// As Messenger and Facebook hand it on.
const folder = `${drive}/drive/folders/ABC123?usp=sharing&fbclid=IwAR0x`;

// The "id=" within "fbclid=" must not be taken for a file's id, so the folder link stays whole.
// Only the document converter reads "open?id=" and cuts the id at "&".
test.each([
  [folder, folder, folder],
  [`${drive}/file/d/ABC123/view?usp=sharing`, preview, preview],
  [`${drive}/open?id=ABC123&authuser=0`, preview, `${drive}/open?id=ABC123&authuser=0`],
  [
    `${drive}/file/d/ABC123/view?usp=sharing&resourcekey=0-x_Y`,
    `${preview}?resourcekey=0-x_Y`,
    `${preview}?resourcekey=0-x_Y`,
  ],
  [`${drive}/file/d/ABC123&x=1/view`, preview, `${drive}/file/d/ABC123&x=1/preview`],
  [
    'https://example.com/d/ABC123/view',
    'https://example.com/d/ABC123/view',
    'https://example.com/d/ABC123/view',
  ],
])('Drive link %s as a document and as a video', (link, document, video) => {
  expect(convertDocumentToEmbed(link, 'googledrive')).toBe(document);
  expect(convertGoogleDriveToEmbed(link)).toBe(video);
});

const one = 'https://onedrive.live.com';

// "em=2" is joined with "?" or "&", depending on whether the link has a query already. A link that
// is an embed already gets nothing added.
test.each([
  ['https://1drv.ms/w/s!A', `${one}/embed/w/s!A?em=2`],
  ['https://1drv.ms/w/s!A?e=1', `${one}/embed/w/s!A?e=1&em=2`],
  [`${one}/view?id=1`, `${one}/embed?id=1&em=2`],
  [`${one}/edit`, `${one}/embed?em=2`],
  [`${one}/embed?id=1`, `${one}/embed?id=1`],
  [drive, drive],
])('OneDrive link %s', (link, embed) => {
  expect(convertDocumentToEmbed(link, 'onedrive')).toBe(embed);
  expect(convertVideoToEmbed(link, 'onedrive')).toBe(embed);
});

test('what a frame shows', () => {
  expect(documentFrameAddress({ url: `${drive}/x`, embedUrl: preview, source: 'googledrive' })).toBe(preview);
  // The short OneDrive host alone sends a document through the viewer, even without a source, and
  // its embed address is then ignored.
  expect(documentFrameAddress({ url: 'https://1drv.ms/a?b=1', embedUrl: 'x' })).toBe(
    'https://docs.google.com/viewer?url=https%3A%2F%2F1drv.ms%2Fa%3Fb%3D1&embedded=true',
  );
  expect(withInlinePlayback('https://www.youtube.com/embed/a?start=1')).toBe(
    'https://www.youtube.com/embed/a?start=1&playsinline=1&fs=1&rel=0',
  );
});
