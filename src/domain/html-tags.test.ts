/*
 * Gives tagRemover each text both as the whole reply and as the text to clean, so words about HTML
 * in the text itself also decide the result. One table pairs HTML with its plain form, the next
 * lists texts that must come back unchanged.
 */
import { expect, it } from 'vitest';
import { tagRemover } from './html-tags';

it.each([
  ['<b>Rain</b> <EM class="x">falls</EM>', 'Rain falls'],
  ['One<br>Two<br/>\nThree', 'One\nTwo\nThree'],
  ['x<sup>2</sup> + H<sub>2</sub>O at 30<sup>o</sup>C', 'x² + H₂O at 30°C'],
  ['the 1<sup>st</sup> of 10<sup>a+b</sup>', 'the 1st of 10^(a+b)'],
  ['<p>Read:</p><ol><li>a <b>poem</b></li><li>a story</li></ol>', 'Read:\n\n1. a poem\n2. a story'],
  [
    'Jos&eacute;: <a href="https://lrmds.ph/1" target=_blank>the <b>module</b></a>, <a href=https://a.ph>https://a.ph</a>',
    'José: the module (https://lrmds.ph/1), https://a.ph',
  ],
  [
    '**Panuto:** Ibigay ang kahulugan ng salitang may salungguhit: <u>Tigang</u> ang lupa, o **payat** ito. <u> </u>',
    '**Panuto:** Ibigay ang kahulugan ng salitang may salungguhit: “Tigang” ang lupa, o “payat” ito.  ',
  ],
  ['Pe&ntilde;a&nbsp;&amp; Cruz&#39;s, x &lt; 5', "Peña & Cruz's, x < 5"],
])('makes plain text of %s', (text, plain) => expect(tagRemover('', text)(text)).toBe(plain));

it.each([
  'x < 5 and y > 3',
  'if a<b and c>d',
  'Which tag is bold? <b>',
  'Press `<b>x</b>`',
  '| a<br>b |',
  '{"text":"a<br>b &quot;c&quot;"}',
  'AT&T; R&D',
])('leaves %s as it is', text => expect(tagRemover('', text)(text)).toBe(text));

it('leaves the tags of a lesson about HTML, but not those beside an address', () => {
  const text = 'What does <b>Hi</b> show?';
  // The record is searched as JSON, where its line break becomes a backslash and an n, so the
  // pattern meets "nHTML5". It must still find the word there.
  for (const request of ['What does <b> do?', { topic: 'Coding:\nHTML5 basics' }])
    expect(tagRemover(request, text)(text)).toBe(text);
  expect(tagRemover('See www.example.com/index.html', text)(text)).toBe('What does Hi show?');
});
