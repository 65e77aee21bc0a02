/*
 * Drives the group maker, the seat plan and the picker through their real markup, and reads the
 * results back from the screen. The module's variables outlive a test, so each test starts with
 * fresh markup, `startGroups` and a reset of both kinds of state. The later tests put up the
 * markup again and call `startGroups` a second time, to see what comes back after the page has
 * gone.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { dropHiddenPage } from '../../testing/device';
import { showScreen } from '../../testing/screen';
import { byId } from '../../ui/elements';
import { ggCopyText, ggGenerate, ggReset, ggSetMode, startGroups } from './groups';
import markup from './groups.html?markup';

const alerts = vi.spyOn(window, 'alert').mockImplementation(() => {});
const confirms = vi.spyOn(window, 'confirm');
const clipboard = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
const texts = (selector: string) => [...document.querySelectorAll(selector)].map(e => e.textContent);

/**
 * The names hold tags: if one were rendered as markup, its `textContent` would lack them and the
 * comparison would fail. The field gets the names in order of number; the answer is sorted, to be
 * compared with sorted texts from the screen.
 */
function enterClass(size: number): string[] {
  const names = Array.from({ length: size }, (_, i) => `<b>Student ${i}</b>`);
  byId<HTMLTextAreaElement>('gg-names').value = names.join('\n');
  return names.sort();
}

beforeEach(() => {
  vi.clearAllMocks();
  showScreen(markup);
  startGroups();
  // A reset clears only what belongs to the current mode: the picks in `random`, the arrangement
  // otherwise. Groups come last, so that the tests begin on that tab.
  for (const mode of ['random', 'groups'] as const) {
    ggSetMode(mode);
    ggReset();
  }
});

test('groups by size hold every name once, as text; one name is too few', () => {
  enterClass(1);
  ggGenerate();
  expect(alerts).toHaveBeenCalledWith('Please enter at least 2 student names.');
  const names = enterClass(10);
  // With a size of 4, ten names need Math.ceil(10 / 4) = 3 groups.
  byId<HTMLSelectElement>('gg-rule').value = 'size';
  ggGenerate();
  expect(texts('#gg-heading')).toEqual(['3 Groups — 10 Students']);
  expect(texts('.gg-members li').sort()).toEqual(names);
});

test('neither a second pupil with the same name nor the cell of a middle name is left out without a word', () => {
  // Three rows, but the first and the third both give "CRUZ Juan", so two students are left to
  // group.
  byId<HTMLTextAreaElement>('gg-names').value = 'CRUZ\tJuan\tLim\nGO\tAna\tUy\nCRUZ\tJuan\tTan';
  ggGenerate();
  expect(texts('#gg-heading')).toEqual(['2 Groups — 2 Students']);
  expect(byId('gg-output').innerText).toContain('taken once: "CRUZ Juan".');
  expect(byId('gg-output').innerText).toContain('put together: "CRUZ Juan".');
  expect(byId('gg-output').innerText).toContain('from each copied row: "CRUZ Juan", not "Tan".');
});

test('a cancelled seat plan leaves the result on the screen usable', async () => {
  enterClass(25);
  ggGenerate();
  ggSetMode('seats');
  // The refusal comes before the new plan is stored, so copying on the seats tab still gives the
  // groups. The second question is accepted, and 20 of the 25 get seats.
  confirms.mockReturnValueOnce(false).mockReturnValueOnce(true);
  ggGenerate();
  expect(confirms).toHaveBeenCalledWith(
    '25 students but only 20 seats. 5 students will not have seats. Continue?',
  );
  await ggCopyText();
  expect(clipboard.mock.lastCall?.[0]).toMatch(/^Group 1:/);
  ggGenerate();
  expect(texts('#gg-heading')).toEqual(['Seat Plan — 20 of 20 Seats Filled']);
});

test('the picker repeats nobody until Reset', () => {
  const names = enterClass(7);
  ggSetMode('random');
  // Three are picked at a time: 7 names leave 4, then 1, and the last pick has a single name.
  const picked = [4, 1, 0].flatMap(remaining => {
    ggGenerate();
    expect(texts('.gg-picks .hint')[0]).toBe(`${remaining} remaining`);
    return texts('.gg-picked');
  });
  expect(picked.sort()).toEqual(names);
  // Export works on an arrangement, and picks are none.
  expect(byId<HTMLButtonElement>('gg-export').disabled).toBe(true);
  ggGenerate();
  expect(alerts).toHaveBeenCalledWith('All students have been picked! Click Reset to start over.');
  ggReset();
  ggGenerate();
  expect(texts('.gg-picked')).toHaveLength(3);
});

test('the picker picks from the list as it stands, and a pupil who came late with it', () => {
  const names = enterClass(3);
  ggSetMode('random');
  ggGenerate();
  // The first pick took all three names, so only the newcomer is left. An alert would mean that
  // the list had not been read again.
  byId<HTMLTextAreaElement>('gg-names').value = [...names, 'Hugo'].join('\n');
  ggGenerate();
  expect([texts('.gg-picked'), alerts.mock.calls]).toEqual([['Hugo'], []]);
});

test('neither a pick nor its reset costs the groups: they are back with their tab', () => {
  enterClass(12);
  ggGenerate();
  const members = texts('.gg-members li');
  ggSetMode('random');
  ggGenerate();
  ggSetMode('seats');
  // The seats tab has no plan of its own yet, so the picks stay on the screen.
  expect(texts('#gg-heading')).toEqual(['Picked Students']);
  ggSetMode('groups');
  expect([texts('.gg-members li'), byId<HTMLButtonElement>('gg-export').disabled]).toEqual([members, false]);
  ggSetMode('random');
  ggGenerate();
  // In `random` this hides the output and forgets the picks, but keeps the groups for their tab.
  ggReset();
  ggSetMode('groups');
  expect([texts('.gg-members li'), byId('gg-output').hidden]).toEqual([members, false]);
});

test('nor do new groups let the picker call a pupil twice', () => {
  const names = enterClass(6);
  const pick = () => {
    ggSetMode('random');
    ggGenerate();
    return texts('.gg-picked');
  };
  const called = pick();
  ggSetMode('groups');
  ggGenerate();
  // Made on the groups tab, so it leaves the picked names alone; two picks of three must then
  // cover all six names without a repeat.
  ggReset();
  expect([...called, ...pick()].sort()).toEqual(names);
});

test('the groups that the class stands in outlast a phone that drops the page', () => {
  enterClass(10);
  ggGenerate();
  const groups = texts('.gg-members li');
  dropHiddenPage();
  showScreen(markup);
  // The variables survive in this test, but `startGroups` shows an arrangement only when it got
  // kept work back. Visible groups therefore prove that the work was kept.
  startGroups();
  expect([texts('.gg-members li'), byId('gg-output').hidden]).toEqual([groups, false]);
});

test('an iPhone, which leaves a page without asking, loses neither the typed list nor the groups', () => {
  // `dispatchEvent` answers false when a listener has prevented the event, which is how a page
  // asks before it is left.
  const asks = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(asks()).toBe(false);
  enterClass(10);
  expect(asks()).toBe(true);
  ggGenerate();
  const kept = () => [byId<HTMLTextAreaElement>('gg-names').value, texts('.gg-members li')];
  const before = kept();
  dispatchEvent(new Event('pagehide'));
  // Empties the variable after the work was kept, so the groups can't come from there.
  ggReset();
  showScreen(markup);
  startGroups();
  expect(kept()).toEqual(before);
});

test('nor does such a phone let the picker call a pupil twice', () => {
  const names = enterClass(4);
  ggSetMode('random');
  ggGenerate();
  const called = texts('.gg-picked');
  dropHiddenPage();
  ggReset();
  // Leaves the picker's tab, so that `startGroups` has to bring back the mode as well as the
  // picks; otherwise the last `ggGenerate` would make groups.
  ggSetMode('groups');
  showScreen(markup);
  startGroups();
  enterClass(4);
  ggGenerate();
  expect([...called, ...texts('.gg-picked')].sort()).toEqual(names);
});
