/*
 * Drives clicks and keys in a browser against actions that are published on the page and named by
 * `data-action`. The actions change the shared `state` or the page itself, and the tests read both
 * afterwards. Publishing and listening happen once, before the tests, because the listeners sit on
 * the document and so outlast the screens that the tests draw.
 */
import { expect, it, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { find, findAll, showScreen } from '../testing/screen';
import { listenForActions } from './actions';
import { publish } from './page';

const state = { isRunning: false, count: 0 };

publish({
  toggleRunning() {
    state.isRunning = !state.isRunning;
    find('#toggle').textContent = state.isRunning ? 'Pause' : 'Start';
  },
  countOn() {
    state.count += 1;
  },
  // With the first item gone the next one moves up, so another Remove button comes to lie where
  // the pointer rests.
  removeFirst: () => find('li').remove(),
});
listenForActions();

test('the second click of a double one is not for what the first has put under the pointer', async () => {
  showScreen(`
    <button id="toggle" data-action="toggleRunning">Start</button>
    <button id="more" data-action="countOn">+</button>
    <ul>${'<li><button data-action="removeFirst">Remove</button></li>'.repeat(3)}</ul>
    <details><summary>About</summary></details>
    <input id="agreed" type="checkbox" /><label for="agreed">I agree</label>`);
  await userEvent.dblClick(find('#toggle'));
  expect(state.isRunning).toBe(true);
  await userEvent.dblClick(find('li button'));
  expect(findAll('li')).toHaveLength(2);
  await userEvent.dblClick(find('summary'));
  expect(findAll('details[open]')).toHaveLength(1);
  // What still is the same control takes each press.
  await userEvent.tripleClick(find('#more'));
  expect(state.count).toBe(3);
  // The browser answers a click on a label with another click on its checkbox, and it is that
  // second event which checks the box.
  await userEvent.click(find('label'));
  expect(find('#agreed').checked).toBe(true);
});

it('takes blanks and Enter for typing once a letter was typed on a button, until the focus moves on', async () => {
  showScreen(
    '<button id="more" data-action="countOn">+</button><input id="agreed" type="checkbox" aria-label="Agreed" />',
  );
  // `state` outlives a screen, and the test before leaves 3 here.
  state.count = 0;
  find('#more').focus();
  await userEvent.keyboard('and so on{Enter}');
  expect(state.count).toBe(0);
  await userEvent.tab();
  await userEvent.keyboard('so on');
  expect(find('#agreed').checked).toBe(false);
  await userEvent.tab({ shift: true });
  await userEvent.keyboard(' {Enter}');
  expect(state.count).toBe(2);
});
