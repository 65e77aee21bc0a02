/*
 * Tries the guards against accidental input in a real browser, mostly with real clicks and keys.
 * The guards and the action listener are installed once on the document and serve all tests, while
 * each test puts its own markup on the screen. The published operations change the page or the
 * shared state, so the number of list items left, the count or the checked box tells which presses
 * got through.
 */
import { expect, it, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { listenForActions } from '../core/actions';
import { publish } from '../core/page';
import { find, findAll, showScreen } from '../testing/screen';
import { DOUBLE_CLICK_MS, preventAccidentalInput } from './accidental-input';

/**
 * Shared by the tests and not reset between them, so those that check the count from zero set it
 * themselves.
 */
const state = { isRunning: false, count: 0 };

publish({
  toggleRunning() {
    state.isRunning = !state.isRunning;
    find('#toggle').textContent = state.isRunning ? 'Pause' : 'Start';
  },
  countOn() {
    state.count += 1;
  },
  removeFirst: () => find('li').remove(),
});
// Goes before the action listener, because stopImmediatePropagation holds back only listeners that
// have not run yet.
preventAccidentalInput();
listenForActions();

test('the second click of a double one is not for what the first has put under the pointer', async () => {
  showScreen(`
    <button id="toggle" data-action="toggleRunning">Start</button>
    <button id="more" data-action="countOn">+</button>
    <ul>${'<li><button data-action="removeFirst">Remove</button></li>'.repeat(3)}</ul>
    <details><summary>About</summary></details>
    <input id="agreed" type="checkbox" /><label for="agreed">I agree</label>
    <label id="import">Import<input type="file" hidden /></label>`);
  // The first click changes the button's words from Start to Pause. The second meets another state
  // and is dropped, so it does not stop what has just begun.
  await userEvent.dblClick(find('#toggle'));
  expect(state.isRunning).toBe(true);
  // The words are the same here, but the second click meets the next item's button. Two of three
  // items remain.
  await userEvent.dblClick(find('li button'));
  expect(findAll('li')).toHaveLength(2);
  // The first click sets the open attribute, which is part of the state compared, so the second
  // can't close the details again.
  await userEvent.dblClick(find('summary'));
  expect(findAll('details[open]')).toHaveLength(1);
  // What still is the same control takes each press.
  await userEvent.tripleClick(find('#more'));
  expect(state.count).toBe(3);
  // A box has changed before its own click event arrives, but not before its label's. Both ways
  // have to give the same result: ticked by the first click and not cleared by the second.
  for (const place of ['label', '#agreed']) {
    find('#agreed').checked = false;
    await userEvent.dblClick(find(place));
    expect(find('#agreed').checked).toBe(true);
  }
  // A label's press reaches its field as a click of its own.
  let hasOpened = false;
  // Cancelled, so that no file dialog opens during the test.
  find('#import input').addEventListener('click', event => {
    event.preventDefault();
    hasOpened = true;
  });
  await userEvent.click(find('#import'));
  expect(hasOpened).toBe(true);
});

const choice = (name: string) =>
  `<label style="display: block"><input type="radio" name="answer" id="${name}" /> ${name}</label>`;

/** The browser of a busy machine can take longer than a double click for two real ones. */
function clickIn(area: HTMLElement, x: number, y: number): void {
  const { left, top } = area.getBoundingClientRect();
  const place = { clientX: left + x, clientY: top + y };
  // The guard ignores clicks without a detail as presses of keys, so a made-up mouse click needs
  // one.
  const click = new MouseEvent('click', { ...place, detail: 1, bubbles: true, cancelable: true });
  document.elementFromPoint(place.clientX, place.clientY)!.dispatchEvent(click);
}

test('a click that just misses a choice does not cost the next one, but a double one takes no second choice', async () => {
  const chosen = () => find<HTMLInputElement>(':checked').id;
  showScreen(`<div id="choices" style="padding-top: 20px">${['one', 'two'].map(choice).join('')}</div>`);
  const { height } = find('label').getBoundingClientRect();
  // The padding ends at 20, so 18 hits the empty area and 22 the first choice. They lie 4 pixels
  // apart, near enough for a double click, but the first has met nothing and does not count as
  // one.
  clickIn(find('#choices'), 30, 18);
  clickIn(find('#choices'), 30, 22);
  expect(chosen()).toBe('one');
  // Lets the time of a double click run out, so that the next pair is judged by itself.
  await new Promise(done => setTimeout(done, DOUBLE_CLICK_MS));
  // Now 18 falls on the last pixels of the first choice and 22 on the second choice. The first
  // click has met something this time, so the second is dropped.
  clickIn(find('#choices'), 30, 18 + height);
  clickIn(find('#choices'), 30, 22 + height);
  expect(chosen()).toBe('one');
  // A row that takes presses itself is no miss.
  showScreen(
    `<div id="row" style="cursor: pointer; padding: 20px"><button data-action="countOn">+</button></div>`,
  );
  state.count = 0;
  // The row's own cursor marks it as taking presses. The click on its padding is therefore no
  // miss, and the one on the button 4 pixels below is dropped.
  clickIn(find('#row'), 22, 18);
  clickIn(find('#row'), 22, 22);
  expect(state.count).toBe(0);
});

test('presses that follow each other are all meant where each brings the next step, or comes later', async () => {
  const steps = '<li><button data-action="removeFirst">Next step</button></li>'.repeat(4);
  showScreen(`<ul data-quick-steps>${steps}</ul>`);
  // Within the quick steps the whole list is the control, whichever button is hit. All three
  // clicks count, and one of four items remains.
  await userEvent.tripleClick(find('li button'));
  expect(findAll('li')).toHaveLength(1);
  showScreen(
    `<div style="height: 60px"></div><ul data-quick-steps>${steps}</ul><div style="height: 3000px"></div>`,
  );
  // Scrolling by 30 moves the list under the pointer, and the state within quick steps is the
  // scroll position. So the second click is dropped, and three items remain. The tall block below
  // gives the page room to scroll.
  find('li').addEventListener('click', () => scrollTo(0, 30), { once: true });
  await userEvent.dblClick(find('li button'));
  expect(findAll('li')).toHaveLength(3);
  showScreen(`<ul>${steps}</ul>`);
  for (const left of [3, 2, 1]) {
    await new Promise(done => setTimeout(done, DOUBLE_CLICK_MS));
    // The browser goes on counting the clicks of a run.
    const { x, y } = find('li button').getBoundingClientRect();
    // The detail runs 2, 3, 4 as in one long series of clicks. The guard goes by the time between
    // them, so each still removes an item.
    const click = { detail: 5 - left, clientX: x, clientY: y, bubbles: true };
    find('li button').dispatchEvent(new MouseEvent('click', click));
    expect(findAll('li')).toHaveLength(left);
  }
});

test('a press after a letter is no second one, though the next button has come under the pointer', async () => {
  showScreen(
    `<input id="answer" /><ul>${'<li><button data-action="removeFirst">Set</button></li>'.repeat(3)}</ul>`,
  );
  for (const left of [2, 1]) {
    find('#answer').focus();
    // The letter fires beforeinput, which makes the guard forget the last click. Without it, the
    // second round's click could come soon enough to be dropped.
    await userEvent.keyboard('b');
    await userEvent.click(find('li button'));
    expect(findAll('li')).toHaveLength(left);
  }
});

it('takes blanks and Enter for typing once a letter was typed on a button, until the focus moves on', async () => {
  showScreen(
    '<button id="more" data-action="countOn">+</button><input id="agreed" type="checkbox" aria-label="Agreed" />',
  );
  state.count = 0;
  find('#more').focus();
  // The first letter marks the button as typed on. The blanks and Enter after it would each press
  // the button, but are cancelled.
  await userEvent.keyboard('and so on{Enter}');
  expect(state.count).toBe(0);
  // Moving the focus clears the mark, and the next letter sets it anew for the checkbox, so the
  // blank in these words does not tick it.
  await userEvent.tab();
  await userEvent.keyboard('so on');
  expect(find('#agreed').checked).toBe(false);
  await userEvent.tab({ shift: true });
  // No letter has been typed since the focus came back, so both the blank and Enter press the
  // button.
  await userEvent.keyboard(' {Enter}');
  expect(state.count).toBe(2);
});

test.each(['type="number"', 'inputmode="numeric"'])(
  'a number that stood there gives way to the one typed after a press (%s)',
  async kind => {
    showScreen(`<label>Minutes <input id="minutes" ${kind} value="10" /></label>`);
    // The press brings the focus into the field, so its click selects the 10, and the 3 replaces
    // it.
    await userEvent.click(find('#minutes'));
    await userEvent.keyboard('3');
    // Another window was looked at.
    find('#minutes').blur();
    find('#minutes').focus();
    // Leaves time for a selection that a timer might make late. The focus came back without a
    // press, so the 0 must join the 3 and not replace it.
    await new Promise(done => setTimeout(done, 20));
    await userEvent.keyboard('0');
    expect(find('#minutes').value).toBe('30');
  },
);

test('an arrow after a choice by mouse is meant to scroll, one after a choice by keyboard to choose', async () => {
  showScreen(`<div id="card" role="group">${['one', 'two', 'three'].map(choice).join('')}</div>`);
  await userEvent.click(find('label:has(#two)'));
  // The first arrow is cancelled and moves the focus to the group around the choice. The second
  // one arrives there and changes nothing either.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}');
  expect([find('#two').checked, document.activeElement?.id]).toEqual([true, 'card']);
  // Tab leads from the group back to the chosen radio button. The mark of the mouse press is gone
  // by now, so the arrow chooses again.
  await userEvent.tab();
  await userEvent.keyboard('{ArrowDown}');
  expect(find('#three').checked).toBe(true);
  // A screen reader's press is no mouse.
  find('#one').focus();
  // This event has buttons but a detail of 0, so it is not remembered as a press by mouse.
  find('#one').dispatchEvent(new MouseEvent('mousedown', { bubbles: true, buttons: 1 }));
  find('#one').click();
  await userEvent.keyboard('{ArrowDown}');
  expect(find('#two').checked).toBe(true);
});

test('a choice is taken while a word of the page is selected', async () => {
  showScreen('<b>Palawan</b><br /><label><input type="checkbox" id="island" /> <i>An island</i></label>');
  await userEvent.dblClick(find('b'));
  // Makes sure that there is a selection at all, as otherwise the click below would prove nothing.
  expect(getSelection()?.toString()).toBe('Palawan');
  await userEvent.click(find('i'));
  expect(find('#island').checked).toBe(true);
});

test('a press on the words of a choice leaves the page where it is, though a text above has the focus', async () => {
  // The 3000 pixels put the focused text far out of view, so any scrolling back to it would show
  // in scrollY. The block below leaves room to centre the choice.
  showScreen(
    `<textarea>A plan</textarea><div style="height: 3000px"></div>${choice('engine')}<div style="height: 900px"></div>`,
  );
  find('textarea').focus({ preventScroll: true });
  find('label').scrollIntoView({ block: 'center' });
  const before = scrollY;
  await userEvent.click(find('label'));
  expect([find('#engine').checked, scrollY]).toEqual([true, before]);
});
