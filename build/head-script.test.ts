import { expect, it } from 'vitest';
import { rebase } from './head-script.ts';

it.each([
  ['url(./font.woff2)', 'url(./assets/font.woff2)'],
  ['url("../images/logo.svg")', 'url("./images/logo.svg")'],
  ['url(#gradient)', 'url(#gradient)'],
  ['url("data:image/png;base64,AA")', 'url("data:image/png;base64,AA")'],
  ['url(https://example.com/a.png)', 'url(https://example.com/a.png)'],
])('a style in the head keeps %s working', (css, expected) => {
  expect(rebase(css, 'assets/page.css')).toBe(expected);
});
