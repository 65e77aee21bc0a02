/*
 * Checks that Markdown marks leave a list item while sums, code and plain hashes keep their
 * characters.
 */
import { expect, it } from 'vitest';
import { withoutMarkdown } from './markdown';

// Emphasis goes first, so the dash of "- **Pericles**" then stands before a letter and goes too.
// "- 5" keeps its dash.
it.each([
  ['**Una**: ang *bayanihan*, ***lahat***', 'Una: ang bayanihan, lahat'],
  ['- **Pericles** ng Athens', 'Pericles ng Athens'],
  ['k**um**ain, **Paalala:\nMagdala ng tubig**', 'kumain, Paalala:\nMagdala ng tubig'],
  ['2 * 3 * 4 = 24, 2**3 + 3**2', '2 * 3 * 4 = 24, 2**3 + 3**2'],
  ['(x+1)*(x+2)*(x+3) /*note*/', '(x+1)*(x+2)*(x+3) /*note*/'],
  ['### Layunin\n## **Gawain**\n# of pupils', 'Layunin\nGawain\n# of pupils'],
  ['[LRMDS](https://x.ph/a), [https://x.ph](https://x.ph)', 'LRMDS (https://x.ph/a), https://x.ph'],
  ['- 5', '- 5'],
  ['- Aklat\n- Mapa', '- Aklat\n- Mapa'],
])('the item "%s" of a model reads "%s"', (item, shown) => {
  expect(withoutMarkdown(item, true)).toBe(shown);
});
