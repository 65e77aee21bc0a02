/*
 * Keeps the names used in markup and in the lazy action lists in step with what the modules really
 * publish. The first test compares each bundle's new window functions with its JSON list, and the
 * second looks up every literal `data-action` in the sources.
 */
import { expect, it } from 'vitest';
import '../../core';
import '../../ui';
import '../../ui/dialogs/quota-dialog';
import '../../navigation';
import '../../shell/problem-report';
import '../../shell/support';

const operations = () => Object.keys(window).filter(name => typeof window[name as never] === 'function');

/** What a bundle publishes; written down so that every page can offer it before the bundle is fetched. */
async function published(load: () => Promise<unknown>): Promise<string> {
  // Only names that are new since this moment count. The student bundle is loaded first, so a name
  // that both bundles publish appears in the student's list alone.
  const before = new Set(operations());
  await load();
  const names = operations().filter(name => !before.has(name));
  // Sorted, so that the order of publishing does not change the file.
  return `${JSON.stringify(names.sort(), null, 2)}\n`;
}

it('the lists of offered operations are complete (npx vitest run src/pages -u writes them anew)', async () => {
  const student = await published(() => import('./student-bundle'));
  await expect(student).toMatchFileSnapshot('./student-actions.json');
  const teacher = await published(() => import('./teacher-bundle'));
  await expect(teacher).toMatchFileSnapshot('./teacher-actions.json');
});

it('every control names an operation of the page', async () => {
  const doors = import.meta.glob([
    '../../*/index.ts',
    '../../*/*/index.ts',
    '../../*/*-actions.ts',
    '!../../pages/**',
  ]);
  await Promise.all(Object.values(doors).map(load => load()));
  const sources = import.meta.glob<string>(['../../**/*.html', '../../**/*.ts', '!../../**/*.test.ts'], {
    query: '?raw',
    import: 'default',
    eager: true,
  });
  // `copyLink` is added by hand because it is published only when the in-app browser notice opens,
  // not on import.
  const known = new Set([...operations(), 'copyLink']);
  const unknown = Object.entries(sources).flatMap(([file, source]) =>
    [...source.matchAll(/data-action="(\w+)"/g)]
      .filter(([, name]) => !known.has(name))
      .map(([, name]) => `${name} in ${file}`),
  );
  expect(unknown).toEqual([]);
});
