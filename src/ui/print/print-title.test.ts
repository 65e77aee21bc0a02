/*
 * Fires the print events by hand and reads the title after each, with `quiz` as the name that
 * changes between them.
 */
import { expect, test, vi } from 'vitest';
import { namePrints } from './print-title';

test('from the print until the next press, the title is the name of what is printed', () => {
  document.title = 'Quiz Generator';
  let quiz: string | undefined;
  let titleForSafari = '';
  // Must precede `namePrints`, which keeps the `print` it finds and calls it after setting the
  // title.
  vi.spyOn(window, 'print').mockImplementation(() => {
    titleForSafari = document.title;
  });
  namePrints(() => quiz);
  const titleAfter = (event: string) => {
    dispatchEvent(new Event(event));
    return document.title;
  };
  // With no name yet, the page's own title stays.
  expect(titleAfter('beforeprint')).toBe('Quiz Generator');
  quiz = 'Plants';
  print();
  expect(titleForSafari).toBe('Plants');
  expect(['beforeprint', 'afterprint', 'beforeprint', 'afterprint'].map(titleAfter)).toEqual(
    Array(4).fill('Plants'),
  );
  expect(titleAfter('pointerdown')).toBe('Quiz Generator');
  dispatchEvent(new KeyboardEvent('keydown', { key: 'p', ctrlKey: true }));
  expect(document.title, 'for Firefox').toBe('Plants');
  // A plain `Event` has no `key` or `ctrlKey`, so it counts as any other press and restores the
  // title.
  expect(titleAfter('keydown')).toBe('Quiz Generator');
  // 310 characters, of which the first 120 are kept.
  quiz = 'Identify the parts of a plant. '.repeat(10);
  expect(titleAfter('beforeprint').length).toBeLessThan(150);
});
