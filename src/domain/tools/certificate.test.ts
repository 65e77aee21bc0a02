/*
 * Checks certificates from the making of a page through its dates and shown texts to snapshots and
 * layout. The cases centre on what is easily lost: emptied texts, dates near a boundary and logos
 * that are kept outside the snapshot.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  createPage,
  deserializeState,
  fmtDate,
  parseCertificateDate,
  serializeState,
  shownText,
} from './certificate';
import { layOutCertificate } from './certificate-layout';

// Puts the real clock back, or the tests after the first would also run on June 5, 2026.
afterEach(() => void vi.useRealTimers());

test('a new page is dated by the calendar on the wall, also before 8 in the morning', () => {
  // In UTC this is still 22:30 on June 4, so a date cut from the UTC time would be a day early.
  vi.setSystemTime('2026-06-05T06:30+08:00');
  expect(fmtDate(createPage().date)).toBe('June 5, 2026');
});

test.each([
  ['2026-05-31', '2025-2026'],
  ['2026-06-01', '2026-2027'],
  ['2027-01-15', '2026-2027'],
])('a new certificate of %s names the school year %s', (date, schoolYear) =>
  expect(createPage({ date }).desc).toContain(`the school year ${schoolYear}.`),
);

test('a text that was deleted on a page stays away from the next one', () => {
  const deleted = { desc: '', date: '', label: '' };
  // The inner page is passed on as the values of the outer one. Defaults replace only missing
  // values, and an empty text isn't missing.
  expect(createPage(createPage(deleted))).toMatchObject(deleted);
});

// `February 30` is read as a day in March, and its long form then differs from the text.
// `6/5/2026` is refused because it matches neither form, even where it can be read as a date.
test.each([
  ['June 5, 2026', '2026-06-05'],
  ['march 31 2027', '2027-03-31'],
  ['2028-02-29', '2028-02-29'],
  ['February 30, 2026', undefined],
  ['Hunyo 5, 2026', undefined],
  ['6/5/2026', undefined],
])('the edited date %j is %s', (text, iso) => expect(parseCertificateDate(text)).toBe(iso));

test('a name pasted from a spreadsheet stands in the middle', () => {
  expect(shownText(createPage({ name: '\tNiño\tCruz\u00a0 ' }), 'name')).toBe('Niño Cruz');
  expect(shownText(createPage({ name: '\t' }), 'name')).toBe('Student Name');
});

test('a snapshot comes back as it was taken, and holds no logo', () => {
  const logo = `data:image/png;base64,${'A'.repeat(500_000)}`;
  const pages = Array.from({ length: 40 }, () => createPage({ logos: [logo, null, 'data:,other'] }));
  // Emptied texts show whether the way back fills in defaults, which it must not.
  Object.assign(pages[3], { desc: '', date: '', label: '', customStyles: { name: { color: '#ff0000' } } });
  const pictures: string[] = [];
  const snapshot = serializeState(pages, pictures);
  expect(snapshot.length).toBeLessThan(20_000);
  // Forty pages with two logos each add only two pictures, since equal ones share a place.
  expect(pictures).toHaveLength(2);
  // Needs the same list that `serializeState` filled, as the snapshot holds only places in it.
  expect(deserializeState(snapshot, pictures)).toEqual(pages);
});

test('the layout follows the paper, and small paper keeps the least sizes of type', () => {
  const textsOn = (size: 'letter-portrait' | 'a5') =>
    Object.fromEntries(layOutCertificate(createPage({ size })).texts.map(text => [text.key, text]));
  const { type, name, desc, date, sig1, sig2 } = textsOn('letter-portrait');
  // The box of the description gives four numbers in the order x, y, width, height.
  const places = [type.box.y, name.box.y, ...Object.values(desc.box), date.box.y, sig1.box.x, sig2.box.x];
  expect(places.map(n => Number(n.toFixed(2)))).toEqual([
    148.36, 285.96, 146.88, 406.56, 522.24, 126.72, 543.28, 210.6, 455.4,
  ]);
  const small = textsOn('a5');
  // At 559 px, the shares would give 7.8, 6.7, 22.4 and 8.4 px, all below their least sizes.
  expect(['school', 'label', 'name', 'desc'].map(key => small[key].style.fontSize)).toEqual([
    '11px',
    '9px',
    '24px',
    '12px',
  ]);
});
