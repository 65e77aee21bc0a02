/*
 * Draws the same text twice, the second time with a copy whose `fonts.ready` resolves at once, and
 * expects identical pictures.
 */
import '@fontsource/great-vibes/latin-400.css';
import { expect, test } from 'vitest';
import { find, showScreen } from '../../testing/screen';
import { elementToCanvas } from './picture';

test('waits for the typefaces of its copy also where the browser calls them ready too early', async () => {
  showScreen('<p id="name" style="font: 40px \'Great Vibes\'">Maria Clara</p>');
  const draw = async (onclone?: (copy: Document) => void) =>
    (await elementToCanvas(find('#name'), { onclone })).toDataURL();
  await document.fonts.load('40px "Great Vibes"');
  const expected = await draw();
  const early = await draw(copy => {
    // An own property hides the inherited getter. `elementToCanvas` calls `onclone` before it
    // waits, so only its `load` calls can still hold the drawing back.
    Object.defineProperty(copy.fonts, 'ready', { value: Promise.resolve() });
  });
  expect(early === expected).toBe(true);
});
