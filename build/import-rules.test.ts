/*
 * Feeds one-line sources to the import checker under invented file names and counts the problems
 * it reports.
 */
import { expect, it } from 'vitest';
import { importProblems } from './import-rules.ts';

// Folders decide: `lessons` and `dashboard` rank equally, so that import is sideways, while
// `../../platform` leaves `src/` and outranks `ui`.
it.each([
  ['lessons/editor/draft.ts', "import { a } from '../../core/page';", 0],
  ['lessons/editor/draft.ts', "import { a } from '../listed-lessons';", 0],
  ['lessons/index.ts', "import type { A } from '../dashboard/sections';", 1],
  ['core/page.ts', "import '../ui';", 1],
  ['domain/ai.ts', "const load = () => import('../core/page');", 1],
  ['ui/theme.ts', "export { a } from '../../platform/start';", 1],
  ['ui/theme.ts', "const a = await import('./a');", 1],
  ['ui/theme.ts', "const a = await retryImport(() => import('./a'));", 0],
])('%s with %s has %i problems', (file, source, count) => {
  expect(importProblems(file, source)).toHaveLength(count);
});
