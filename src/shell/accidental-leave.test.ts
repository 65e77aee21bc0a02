/*
 * Sends made-up drops and key presses to a small page and checks which of them the guard cancels.
 * The guard listens on the document, so the events must bubble to reach it and be cancelable to be
 * refused.
 */
import { expect, test } from 'vitest';
import { transferOf } from '../testing/device';
import { find, showScreen } from '../testing/screen';
import { preventAccidentalLeave } from './accidental-leave';

test('a file dropped beside its zone and an “ñ” typed without Num Lock leave the page open', () => {
  preventAccidentalLeave();
  showScreen('<p>Beside</p><input type="file" id="zone" /><input id="name" />');
  // `dispatchEvent` returns false once a listener has called `preventDefault`, hence the negation.
  const isRefused = (target: string, event: Event) => !find(target).dispatchEvent(event);
  const options = { bubbles: true, cancelable: true };
  const drop = (dataTransfer: DataTransfer) => new DragEvent('drop', { ...options, dataTransfer });
  const file = transferOf(new File([''], 'Grade 7.xlsx'));
  expect([isRefused('p', drop(file)), isRefused('#zone', drop(file))]).toEqual([true, false]);
  // Dragged text carries no `Files` type, so dropping it into a field still works.
  const text = new DataTransfer();
  text.setData('text/plain', 'Grade 7');
  expect(isRefused('#name', drop(text))).toBe(false);

  const arrow = (altKey: boolean, location: number) =>
    new KeyboardEvent('keydown', { ...options, key: 'ArrowLeft', altKey, location });
  // Only Alt together with the number pad is refused; either one alone passes.
  expect(isRefused('#name', arrow(true, KeyboardEvent.DOM_KEY_LOCATION_NUMPAD))).toBe(true);
  expect(isRefused('#name', arrow(false, KeyboardEvent.DOM_KEY_LOCATION_NUMPAD))).toBe(false);
  expect(isRefused('#name', arrow(true, KeyboardEvent.DOM_KEY_LOCATION_STANDARD))).toBe(false);
});
