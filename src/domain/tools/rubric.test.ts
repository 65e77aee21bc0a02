/*
 * Builds a one-criterion rubric with awkward descriptors and compares both exports character by
 * character. The blank title checks the default heading.
 */
import { expect, test } from 'vitest';
import { buildRubric, rubricCsv, rubricText } from './rubric';

test('a rubric as CSV and as text: quotes, line breaks and formulas stay text', () => {
  const rubric = buildRubric('holistic', { title: '  ', subject: '', levels: 3, pointsPerLevel: 1 });
  // The leading hyphen gets an apostrophe in the CSV only, where a spreadsheet could take it for a
  // formula.
  rubric.criteria[0].scores = ['Says "why",\nand how', '- few errors', ''];
  expect(rubricCsv(rubric)).toBe(
    'Criteria,"Excellent (3)","Satisfactory (2)","Needs Improvement (1)"\n' +
      `"Overall Performance","Says ""why"",\nand how","'- few errors",""\n`,
  );
  expect(rubricText(rubric)).toBe(
    `Assessment Rubric\n\n\nExcellent (3)\tSatisfactory (2)\tNeeds Improvement (1)\n${'─'.repeat(75)}\n` +
      'Overall Performance\n  Says "why",\nand how\t- few errors\t\n\n',
  );
});
