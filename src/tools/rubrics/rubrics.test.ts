/*
 * Exercises the rubric editor on its real markup, with typing through the browser and the dialogs
 * answered by mocks. `beforeEach` renews the markup and the chosen template, but other module
 * state carries over, so most tests build a rubric before they check anything.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { dropHiddenPage } from '../../testing/device';
import { findAll, showScreen } from '../../testing/screen';
import { rmAddCriterion, rmAddLevel, rmGenerate, rmReset, rmSelectTemplate, startRubrics } from './rubrics';
import markup from './rubrics.html?markup';

const alerts = vi.spyOn(window, 'alert').mockImplementation(() => {});
const confirmed = vi.spyOn(window, 'confirm').mockReturnValue(true);
/**
 * Reads the current `value` of the fields, which includes typed text.
 */
const values = (selector: string) => findAll<HTMLInputElement>(selector).map(field => field.value);
const levels = () => findAll('th').map(cell => cell.textContent);

beforeEach(() => {
  showScreen(markup);
  startRubrics();
});

test('each template builds its rows, and a new build discards the edits', async () => {
  for (const [template, rows] of [
    ['analytic', 5],
    ['holistic', 1],
    ['project', 6],
    ['writing', 5],
    ['performance', 5],
    ['custom', 3],
  ] as const) {
    rmSelectTemplate(template);
    rmGenerate();
    // Each template starts with four levels here, so "analytic" gives 5 × 4 = 20 empty fields. The
    // edit that follows must not show up in the next round's build.
    expect(values('textarea')).toEqual(Array(rows * 4).fill(''));
    await userEvent.fill(findAll('textarea')[0], 'Edited');
    rmReset();
  }
});

test('a new rubric asks first when it would cost written texts', async () => {
  // The first reset comes before any edit and asks nothing. The second follows a typed text, asks
  // once, and the refusal keeps the editor open.
  confirmed.mockClear().mockReturnValue(false);
  rmGenerate();
  rmReset();
  rmGenerate();
  await userEvent.fill(findAll('textarea')[0], 'Clear');
  rmReset();
  expect([confirmed.mock.calls.length, findAll('#rm-editor')[0].hidden]).toEqual([1, false]);
  // Puts the standing "yes" back for the tests that follow.
  confirmed.mockReturnValue(true);
});

test('a criterion with descriptors goes only if the teacher agrees', async () => {
  rmSelectTemplate('custom');
  rmGenerate();
  await userEvent.fill(findAll('textarea')[0], 'Clear');
  const remove = () => findAll('.rm-criterion button')[0].click();
  // The refused removal leaves 3 × 4 = 12 fields. The next one is agreed to, and the third meets a
  // row nobody wrote in, so it goes unasked and 4 fields remain.
  confirmed.mockReturnValueOnce(false);
  remove();
  expect(values('textarea')).toHaveLength(12);
  remove();
  confirmed.mockClear();
  remove();
  expect([confirmed.mock.calls.length, values('textarea')]).toEqual([0, Array(4).fill('')]);
});

test('the other criteria keep their rows, so that a double click does not meet the next one in the same button', () => {
  rmGenerate();
  const rows = findAll('tbody tr');
  findAll('.rm-criterion button')[1].click();
  // Compares the row elements themselves, not their texts: the survivors are the old elements 0,
  // 2, 3 and 4.
  expect(findAll('tbody tr').map(row => rows.indexOf(row))).toEqual([0, 2, 3, 4]);
});

test("a criterion of the teacher's own goes only if she agrees, also without descriptors", async () => {
  rmSelectTemplate('custom');
  rmGenerate();
  await userEvent.fill(findAll('.rm-desc input')[0], 'Cites three local sources');
  confirmed.mockClear().mockReturnValueOnce(false);
  findAll('.rm-criterion button')[0].click();
  expect([confirmed.mock.calls.length, values('textarea').length]).toEqual([1, 12]);
});

test('texts stay with their criterion when rows and levels come and go', async () => {
  rmSelectTemplate('holistic');
  rmGenerate();
  expect(levels().slice(0, 2)).toEqual(['Criteria', 'Excellent (4) (8 pts)']);
  rmAddCriterion();
  // With two rows of four levels, field 5 is the second row's second level. After the first row
  // goes and a fifth level is added, the text is still at the second level.
  await userEvent.fill(findAll('textarea')[5], '<i>Clear</i>');
  findAll('.rm-criterion button')[0].click();
  findAll('.rm-criterion button')[0].click();
  expect(alerts).toHaveBeenLastCalledWith('Need at least one criterion.');
  rmAddLevel();
  rmAddLevel();
  expect(alerts).toHaveBeenLastCalledWith('Maximum 5 levels allowed.');
  expect(levels()[1]).toBe('Outstanding (10 pts)');
  expect(values('tbody input, textarea')).toEqual(['New Criterion', '', '', '<i>Clear</i>', '', '', '']);
  expect(findAll('.rm-descriptor p')[1].textContent).toBe('<i>Clear</i>');
});

test('written descriptors outlast a phone that drops the page', async () => {
  rmGenerate();
  await userEvent.fill(findAll('textarea')[0], 'Clear');
  dropHiddenPage();
  showScreen(markup);
  startRubrics();
  expect([values('textarea')[0], findAll('#rm-editor')[0].hidden]).toEqual(['Clear', false]);
  // `dispatchEvent` returns false when a listener cancelled the event, so a restored rubric warns
  // before leaving.
  expect(dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(false);
});
