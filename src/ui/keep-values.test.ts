/*
 * Drives `keepValues` with real mouse and keyboard input, since what it guards is the browser's
 * own handling of selection, arrows and labels.
 */
import { beforeAll, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { find, showScreen } from '../testing/screen';
import { keepValues } from './keep-values';

// Once is enough: the listeners sit on the document and outlast each `showScreen`.
beforeAll(keepValues);

test.each(['type="number"', 'inputmode="numeric"'])(
  'a number that stood there gives way to the one typed after a press (%s)',
  async kind => {
    showScreen(`<label>Minutes <input id="minutes" ${kind} value="10" /></label>`);
    await userEvent.click(find('#minutes'));
    await userEvent.keyboard('3');
    // Another window was looked at.
    find('#minutes').blur();
    // Focus from a script comes without a press, so nothing may be selected again: 3 replaced the
    // 10, and 0 must join it to make 30, not replace it.
    find('#minutes').focus();
    await new Promise(done => setTimeout(done, 20));
    await userEvent.keyboard('0');
    expect(find('#minutes').value).toBe('30');
  },
);

test('an arrow after a choice by mouse is meant to scroll, one after a choice by keyboard to choose', async () => {
  const choice = (name: string) => `<label><input type="radio" name="answer" id="${name}" /> ${name}</label>`;
  showScreen(`<div id="card" role="group">${['one', 'two', 'three'].map(choice).join('')}</div>`);
  await userEvent.click(find('label:has(#two)'));
  // The first arrow moves the focus from the radio to the group, so the second no longer meets a
  // choice.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}');
  expect([find('#two').checked, document.activeElement?.id]).toEqual([true, 'card']);
  // Tab returns to the checked radio, and with no press remembered the arrow chooses again.
  await userEvent.tab();
  await userEvent.keyboard('{ArrowDown}');
  expect(find('#three').checked).toBe(true);
});

test('a choice is taken while a word of the page is selected', async () => {
  showScreen('<b>Palawan</b><br /><label><input type="checkbox" id="island" /> <i>An island</i></label>');
  await userEvent.dblClick(find('b'));
  expect(getSelection()?.toString()).toBe('Palawan');
  await userEvent.click(find('i'));
  expect(find('#island').checked).toBe(true);
});
