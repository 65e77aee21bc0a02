/*
 * Draws parsed replies as compact strings, so that a whole tree can be compared in one line. Each
 * reply in the table goes through parseReply, outline turns its nodes into text, and the joined
 * pieces must equal the drawing beside it. The last test checks spokenText, which works on the raw
 * reply without a tree.
 */
import { expect, it } from 'vitest';
import { parseReply, type ReplyNode, spokenText } from './reply';

function outline(node: ReplyNode): string {
  // The first mark ends up innermost: marks of strong, then em, on "tula" give em(strong(tula)).
  if (node.kind === 'text') return node.marks.reduce((text, mark) => `${mark}(${text})`, node.text);
  if (node.kind === 'break') return '↵';
  if (node.kind === 'navigate') return `go(${node.target}: ${node.label})`;
  if (node.kind === 'quiz') return `quiz(${node.count}: ${node.topic})`;
  return `${node.kind}${node.start ?? ''}{${node.children.map(outline).join('')}}`;
}

// In the case with "- a```", the code block ends inside the list. Its closing token drops the open
// list too, so "b" has to start a new ul.
it.each([
  ['', ''],
  ['a\r\n\r\nb', 'a↵↵b'],
  ['**bold**, *soft* and `x`', 'strong(bold), em(soft) and code(x)'],
  ['**Answer:**B at **Tandaan!** C', 'strong(Answer:)B at strong(Tandaan!) C'],
  ['3 * 4 * 5 and 2 ** 3 ** 4', '3 * 4 * 5 and 2 ** 3 ** 4'],
  ['5*4 + 6*2 = 32, 2**3 + 4**2 = 24', '5*4 + 6*2 = 32, 2**3 + 4**2 = 24'],
  [
    'k**um**ain, **nag**laro, **isang *tula* po**',
    'kstrong(um)ain, strong(nag)laro, strong(isang )em(strong(tula))strong( po)',
  ],
  ['x\n# One\n## Two\n### Three\ntext\n#### Fourth', 'xh1{One}h2{Two}h3{Three}texth3{Fourth}'],
  ['- a\n* *b*\n\n- c\nend', 'ul{li{a}li{em(b)}}ul{li{c}}end'],
  ['1. Why?\n- A\n2. How?\n\n3. Who?', 'ol1{li{Why?}}ul{li{A}}ol2{li{How?}}ol3{li{Who?}}'],
  [
    '1. Plan\n   - **a**\n   - b\n     more\n2. Do\n\t* c',
    'ol1{li{Planul{li{strong(a)}li{b↵more}}}li{Doul{li{c}}}}',
  ],
  ['T:\n| A | **B** |\n|:--|---|\n| 1 | x<br>y |\nend', 'T:table{tr{th{A}th{strong(B)}}tr{td{1}td{x↵y}}}end'],
  ['(*) is hard, (*) too; 5 \\* 6 \\* 7, `\\*`', '(*) is hard, (*) too; 5 * 6 * 7, code(\\*)'],
  ['see\n```\n a **b**\nc\n```\nend', 'seepre{a strong(b)↵c}end'],
  ['**a\n- b** c\n- d', 'strong(a)ul{li{strong(b) c}li{d}}'],
  ['```x\n- a```\n- b\nend', 'pre{xul{li{a}}}ul{li{b}}end'],
  ['Here:\n[[ACTION:NAVIGATE|target=results|label=<b>*Open*</b>]]\nok', 'Here:go(results: <b>*Open*</b>)ok'],
  [`[[ACTION:INSERT_QUIZ|count=10|topic=Rizal's "Noli" &lt; \`x\`]]`, `quiz(10: Rizal's "Noli" &lt; \`x\`)`],
  ['[[ACTION:NAVIGATE|target=evil.com|label=x]]', '[[ACTION:NAVIGATE|target=evil.com|label=x]]'],
  ['<action 0><strong>a</strong> &amp; <img src=x>', '<action 0><strong>a</strong> &amp; <img src=x>'],
])('%j is drawn as %j', (reply, expected) => {
  expect(parseReply(reply).map(outline).join('')).toBe(expected);
});

it('is read aloud without its tags and marks', () => {
  // The tag goes first, label included. Then the two asterisks and the hyphen after "Well" become
  // three blanks.
  expect(spokenText('**Well**-done[[ACTION:NAVIGATE|target=ppt|label=Go]]')).toBe('  Well   done');
});
