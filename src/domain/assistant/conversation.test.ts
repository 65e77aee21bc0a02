/*
 * Checks the assistant's reading of text: the language of a message, the facts a teacher mentions,
 * stored histories, replies and the time of day.
 */
import { expect, it } from 'vitest';
import { replyText, timeOfDay, turnsOf } from './conversation';
import { detectLanguage } from './language';
import { findMemories, memoriesOf, withMemories } from './memories';

// "create lesson plan" is Filipino because "lesson" and "plan" are on the word list, two against
// one. "Gawa ka ng quiz" ties at two each, since "ka" isn't listed, and a tie is Taglish.
it.each([
  ['create lesson plan', 'Filipino'],
  ['Salamat po', 'Filipino'],
  ['Gawa ka ng quiz', 'Taglish'],
  ['Pwede ba akong mag-request ng quiz about fractions', 'Taglish'],
  ['I need 5 questions', 'English'],
  ['', 'English'],
])('%j is %s', (text, language) => {
  expect(detectLanguage(text)).toBe(language);
});

it.each([
  ['I teach Math and Science', { subject: 'Math and Science' }],
  ['I teach at a public school in the province', { school: 'a public school in the province' }],
  ['My class is Grade 10 Section A', { grade_level: 'Grade 10' }],
  ['I teach Grade 7', { subject: 'Grade', grade_level: 'Grade 7' }],
  ['I am teaching Grade 7 English', { teacher_name: 'teaching Grade' }],
  ['my name is Ana Cruz. My school is Rizal High', { teacher_name: 'Ana Cruz', school: 'Rizal High' }],
  ['I’m Ma. Theresa P. Peña-Cruz. Kumusta?', { teacher_name: 'Ma. Theresa P. Peña-Cruz' }],
  ['My name is Niña. I teach at Parañaque High', { teacher_name: 'Niña', school: 'Parañaque High' }],
  [
    'My name is Maria Concepcion Luzviminda Dimaculangan',
    { teacher_name: 'Maria Concepcion Luzviminda Dimaculangan' },
  ],
  ['A quiz for Grade 7', {}],
])('%j is remembered as %o', (message, facts) => {
  // The facts are compared as an object keyed by type, so the order in which they are found
  // doesn't matter.
  expect(Object.fromEntries(findMemories(message, 1).map(({ type, value }) => [type, value]))).toEqual(facts);
});

it('a new fact replaces the one of its type', () => {
  const kept = findMemories("I'm Ana. I teach at Rizal High", 1);
  const now = withMemories(kept, findMemories('My name is Bea', 2));
  // The new name comes last, after the facts that were kept, and the school from the earlier
  // message survives.
  expect(now.map(({ value }) => value)).toEqual(['Rizal High', 'Bea']);
});

it('takes only what is sound from storage and from the service', () => {
  expect([turnsOf({}), memoriesOf('x'), memoriesOf([null, { type: 1 }])]).toEqual([[], [], []]);
  // The null and the turn without content are dropped, which leaves one of three.
  expect(turnsOf([null, { role: 'user' }, { role: 'user', content: 'Hi' }])).toHaveLength(1);
  // The number 0 is a reply, although it is falsy. An empty text and an object are not.
  expect([0, '', { text: 'x' }].map(replyText)).toEqual([
    '0',
    'No response received.',
    'No response received.',
  ]);
});

it('the day turns at 12, 17 and 21', () => {
  // The hours lie on both sides of each turn, so a limit moved by one would show.
  expect([11, 12, 16, 17, 20, 21].map(timeOfDay).join()).toBe(
    'morning,afternoon,afternoon,evening,evening,night',
  );
});
