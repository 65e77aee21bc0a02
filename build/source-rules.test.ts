/*
 * Runs `sourceProblems` on short snippets under paths named from `src/`, and compares the number
 * of problems, not their wording.
 */
import { expect, it } from 'vitest';
import { sourceProblems } from './source-rules.ts';

// `lessons` and `dashboard` are in no layer, so both count as features at 3, and 3 >= 3 is a
// sideways import. From `ui/theme.ts`, `../../platform/start` leaves `src/`, which ranks 5 against
// 2.
it.each([
  ['lessons/editor/draft.ts', "import { a } from '../../core/page';", 0],
  ['lessons/editor/draft.ts', "import { a } from '../listed-lessons';", 0],
  ['lessons/index.ts', "import type { A } from '../dashboard/sections';", 1],
  ['core/page.ts', "import '../ui';", 1],
  ['domain/ai.ts', "const load = () => import('../core/page');", 1],
  ['ui/theme.ts', "export { a } from '../../platform/start';", 1],
  ['ui/theme.ts', "const a = await import('./a');", 1],
  ['ui/theme.ts', "const a = await retryImport(() => import('./a'));", 0],
  ['tools/a.html', '<p class="a" style="color: red">', 1],
  ['tools/a.html', '<p class="style" data-on="a">', 0],
  ['tools/a.ts', 'html`<button\n  onclick="go()" style="color: red">`', 2],
  ['tools/a.ts', "localStorage.setItem('a', '');", 1],
  ['tools/a.ts', 'const stores = [window.sessionStorage];', 1],
  ['tools/a.ts', "readKey('localStorage', KEYS.a);", 0],
])('%s with %s has %i problems', (file, source, count) => {
  expect(sourceProblems(file, source)).toHaveLength(count);
});
