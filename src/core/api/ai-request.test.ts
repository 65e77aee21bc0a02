/*
 * Checks what `askAi` makes of an answer by planning the reply to a POST and comparing the
 * outcome. The status comes back beside a reply whose texts were cleaned while the JSON was
 * parsed; which cleaning a text gets depends on its field's name and on the body of the request. A
 * fault has to be planned before the call that is to meet it.
 */
import { expect, it } from 'vitest';
import { planFault } from '../../testing/platform';
import { askAi } from './ai-request';

const fail = (fault: object) => planFault({ method: 'POST', path: '/api/some-ai', ...fault });

it('hands refusals and pages on to the caller', async () => {
  await fail({ status: 429, json: { error: 'quota' } });
  expect(await askAi('some-ai', {})).toEqual({ ok: false, status: 429, reply: { error: 'quota' } });
  await fail({ as: 'html' });
  // A page is not JSON, so the reply is null and the caller has the status alone to go by.
  expect(await askAi('some-ai', {})).toEqual({ ok: false, status: 502, reply: null });
});

it('takes the keys of the request out of the messages of the reply', async () => {
  await fail({ status: 403, json: { error: 'AIzaSecretKey is suspended', warning: 'gsk_Secret_Key too' } });
  // Both names end in "apiKey", whatever the case, and that is how `askAi` learns which texts to
  // hide.
  const { reply } = await askAi('some-ai', { apiKey: 'AIzaSecretKey', groqApiKey: 'gsk_Secret_Key' });
  expect(reply).toEqual({ error: '[key hidden] is suspended', warning: '[key hidden] too' });
});

it('takes Markdown out of all texts but the messages, which may be the chat of the assistant', async () => {
  await fail({
    status: 200,
    json: { response: '**Kamusta**', slide: { title: '**Rain**', points: ['- It falls.'] } },
  });
  const { reply } = await askAi('some-ai', {});
  // The point is an element of an array, so the parser hands it over under its index, "0"; a name
  // made of digits is what marks a text as a list item for `withoutMarkdown`.
  expect(reply).toEqual({ response: '**Kamusta**', slide: { title: 'Rain', points: ['It falls.'] } });
});

it('makes plain text of HTML tags, but not in a lesson about HTML', async () => {
  const json = { response: 'H<sub>2</sub>O<br>**ice**', slide: { title: '<b>Rain</b>' } };
  await fail({ status: 200, json });
  expect((await askAi('some-ai', { text: 'Water' })).reply).toEqual({
    response: 'H₂O\n**ice**',
    slide: { title: 'Rain' },
  });
  await fail({ status: 200, json: { slide: json.slide } });
  expect((await askAi('some-ai', { text: 'HTML tags' })).reply).toEqual({ slide: json.slide });
});

it('writes formulas without LaTeX, in the chat too', async () => {
  await fail({
    status: 200,
    json: { response: '$x^2$', slide: { points: ['\\frac{1}{2} + \\frac{1}{4}'] } },
  });
  const { reply } = await askAi('some-ai', {});
  expect(reply).toEqual({ response: 'x²', slide: { points: ['1/2 + 1/4'] } });
});

it('leaves out what a model thinks before it answers', async () => {
  const plan = '{"title":"Rain"}';
  // One text has both tags, the other just the closing one. What stands before the last `</think>`
  // goes, together with the tag and the blanks after it, so `plan` is left as a string that is
  // still JSON.
  const json = {
    response: '<think>\nShe {asks}.\n</think>\n\nKamusta',
    plan: `{"title":"?"}</think>${plan}`,
  };
  await fail({ status: 200, json });
  expect((await askAi('some-ai', {})).reply).toEqual({ response: 'Kamusta', plan });
});

it('holds its time limit for a body that stalls', async () => {
  await fail({ as: 'stalled' });
  // The 300 ms go on running while the body is read, since the timer is cleared after that.
  await expect(askAi('some-ai', {}, 300)).rejects.toMatchObject({ name: 'TimeoutError' });
});
