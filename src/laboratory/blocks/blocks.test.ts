/*
 * Tests the content blocks as a student meets them: each test draws a block through
 * renderContentBlock into an empty page, presses, types or drags, and reads the text that comes
 * back. The blocks are drawn as step 3, position 1 of the topic "topic", which explains ids such
 * as `fb-in-topic-3-1-0`, where the last 0 is the item. Checklists and reflections also write to
 * localStorage, so their tests clear it first.
 */
import { render } from 'lit-html';
import { expect, it, vi } from 'vitest';
import type { ContentBlock } from '../../domain/laboratory/content';
import { find, findAll, showScreen, type } from '../../testing/screen';
import { press, textOf } from '../testing';
import { renderContentBlock } from './content-block';

function draw(block: ContentBlock): void {
  showScreen('<main></main>');
  render(renderContentBlock(block, 'topic', 3, 1), find('main'));
}
const feedback = () => textOf('.mlab-feedback');

// The first row shows that markup in a term stays plain text. The others cover what is drawn when
// something is lacking: a picture without a source, a sentence without a blank, and a type that
// the switch does not know.
it.each([
  [{ type: 'terms', items: [{ term: '<b>', def: 'A & "B"' }] }, '<b> A & "B"'],
  [{ type: 'screenshot', src: '', caption: '' }, 'Screenshot'],
  [{ type: 'gif', src: '', caption: '' }, 'GIF Animation'],
  [{ type: 'fillblank', items: [{ text: 'No blank', answer: 'x' }] }, 'No blank Check'],
  [{ type: 'unknown', text: 'Plain' }, 'Plain'],
])('draws %j', (block, text) => {
  draw(block as ContentBlock);
  expect(textOf()).toBe(text);
});

// Each row gives the first press, the second, and the message, which must still be that of the
// first. In the quiz the right option is index 1, so "a" is wrong and the message names "b"; in
// the second row the statement is false, so pressing "False" is right.
it.each([
  [
    { type: 'quiz', items: [{ question: 'Q', options: ['a', 'b'], answer: 1, explanation: 'x' }] },
    'a',
    'b',
    'Not quite. b',
  ],
  [
    { type: 'truefalse', items: [{ statement: 'S', answer: false, explanation: 'Why' }] },
    'False',
    'True',
    'Correct! Why',
  ],
  [
    { type: 'checkpoint', question: 'Q', onYes: 'Good', onNo: 'Tap "Add"' },
    'No — I need help',
    'Yes',
    'Tap "Add"',
  ],
])('takes only the first answer of %j', (block, first, second, message) => {
  draw(block as ContentBlock);
  press(first);
  press(second);
  expect(feedback()).toBe(message);
});

it('checks a blank again and again, whatever the capitals', () => {
  // The accepted answer differs from the key in its capital, its curly apostrophe and its doubled
  // blank, and `also` is accepted just as well.
  draw({ type: 'fillblank', items: [{ text: 'Use ___ here.', answer: "ghost's skin", also: 'shade' }] });
  type('#fb-in-topic-3-1-0', 'Ghost’s  skin');
  press('Check');
  expect(feedback()).toBe('Correct!');
  // Two blanks, as a phone writes them
  type('#fb-in-topic-3-1-0', 'Shade. ');
  press('Check');
  expect(feedback()).toBe('Correct!');
  // An empty field counts as wrong, and the item stays open after it: the same field is then
  // corrected, and its class must change along with the message.
  draw({ type: 'fillblank', items: [{ text: 'Use ___ here.', answer: 'onion skin' }] });
  press('Check');
  expect(feedback()).toBe('Not quite. The answer is: onion skin');
  type('#fb-in-topic-3-1-0', ' Onion SKIN ');
  press('Check');
  expect([feedback(), find('input').className]).toEqual(['Correct!', 'input correct']);
});

it('tells in words which pairs are right', () => {
  draw({ type: 'matching', items: ['a', 'b', 'c'].map(left => ({ left, right: left.toUpperCase() })) });
  // Both selects get the first choice. That is right for "a" and wrong for "b", and "c" is left
  // unchosen, which counts as wrong too: 1 out of 3.
  type('#match-sel-topic-3-1-0', '0');
  type('#match-sel-topic-3-1-1', '0');
  press('Check Answers');
  expect(feedback()).toBe('You got 1 out of 3 correct.');
  expect(findAll('.mlab-verdict').map(verdict => verdict.textContent)).toEqual(['Right', 'Wrong', 'Wrong']);
});

it('orders by dragging and by buttons', () => {
  draw({ type: 'ordering', items: [{ text: 'a' }, { text: 'b' }, { text: 'c' }] });
  // The height of 5000 lies below the whole list, so each dragged item goes to the end. Dragging
  // 0, 2 and 1 in turn gives a, c, b from any starting order, with only "a" in its place. Moving
  // "b" up then makes a, b, c.
  for (const position of [0, 2, 1]) {
    const item = find(`[data-idx="${position}"]`);
    for (const name of ['dragstart', 'dragover', 'dragend'])
      item.dispatchEvent(new DragEvent(name, { bubbles: true, clientY: 5000 }));
  }
  press('Check Order');
  expect(feedback()).toBe('1 out of 3 in the correct position.');
  const up = find('[aria-label="Move up: b"]');
  up.focus();
  up.click();
  // Moving an item must not cost its button the focus, or a keyboard user would have to find it
  // again after every step.
  expect(document.activeElement).toBe(up);
  press('Check Order');
  expect(feedback()).toBe('Perfect order!');
});

it('adds up a rubric as typed', () => {
  draw({
    type: 'rubric',
    items: [
      { criteria: 'a', max: 3 },
      { criteria: 'b', max: 2 },
    ],
  });
  expect(textOf('tfoot')).toBe('Total 5 0');
  // An emptied field adds 0 and 7.9 adds 7, so the total is 7. The maximum of 2 does not limit
  // what is typed.
  type('[aria-label="Score: a"]', '');
  type('[aria-label="Score: b"]', '7.9');
  expect(textOf('tfoot')).toBe('Total 5 7');
});

it("brings back a checklist's ticks", () => {
  const block: ContentBlock = { type: 'checklist', items: ['a', 'b'] };
  localStorage.clear();
  draw(block);
  findAll('input')[1].click();
  // The second drawing starts from a fresh page, so the tick can only come from localStorage. In
  // the key, 3 is the step and the last 1 is the index of the ticked item.
  draw(block);
  expect(findAll('input').map(box => box.matches(':checked'))).toEqual([false, true]);
  expect(localStorage.getItem('mlab-cl-topic-3-1')).toBe('1');
});

it('a reflection goes on from what another tab has written, unless its own text could not be kept', () => {
  localStorage.clear();
  draw({ type: 'reflection', prompts: ['Why?'] });
  const field = find<HTMLTextAreaElement>('textarea');
  // Stands in for another tab: the stored text changes while the field is out of focus, and coming
  // back to the field should bring it in.
  const writeElsewhere = (text: string) => {
    field.blur();
    localStorage.setItem('mlab-reflection-topic-0', text);
    field.focus();
    return field.value;
  };
  expect(writeElsewhere('Natutunan ko')).toBe('Natutunan ko');
  // The store refuses the next text, which therefore exists in the field alone. The refusal is
  // lifted before writeElsewhere runs, since that writes through the same setItem. Taking over
  // "Iba" would now destroy the student's own words.
  const refusal = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('The store is full', 'QuotaExceededError');
  });
  type('textarea', 'Natutunan ko na');
  refusal.mockRestore();
  expect(writeElsewhere('Iba')).toBe('Natutunan ko na');
});
