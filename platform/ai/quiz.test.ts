/*
 * Tests the sample quiz service together with the prompt builder and the reply parser of the
 * domain code, so a change of wording in one of them shows up here. `ask` carries a request
 * through all three in memory, without a server. The test on articles calls `sampleItem` directly.
 */
import { expect, test } from 'vitest';
import { attachedText, type PromptPart, quizPrompt } from '../../src/domain/tools/quiz-prompt';
import { parseQuiz } from '../../src/domain/tools/quiz-reply';
import { quizService } from './quiz';
import { sampleItem, studyFacts } from './quiz-items';

const TYPES = ['Multiple Choice', 'True or False', 'Fill in the Blank', 'Matching Type', 'Essay'];

/**
 * Gives the parsed quiz, or a pair of status and message when the service refuses.
 */
async function ask(key: string, topic: string, ...files: PromptPart[]) {
  const text = quizPrompt({
    subject: 'Science',
    grade: 'Grade 5',
    itemCount: '10',
    bloom: 'Mixed',
    topic,
    instructions: '',
    types: TYPES,
    isPisa: true,
    isHotSolo: true,
    fileCount: files.length,
  });
  // The prompt has to be the first part, because the service takes every later one for an
  // attachment.
  const body = JSON.stringify({ contents: [{ parts: [{ text }, ...files] }] });
  const response = await quizService().request('/models/gemini-flash-latest:generateContent', {
    method: 'POST',
    headers: { 'Content-Length': String(Buffer.byteLength(body)), 'x-goog-api-key': key },
    body,
  });
  const reply = await response.json();
  return response.ok
    ? parseQuiz(reply.candidates[0].content.parts[0].text)
    : [response.status, reply.error.message];
}

test('makes the ticked types in turn, and says that they are a sample', async () => {
  // Ten items over five types make each type come twice, in the ticked order. The pattern `/./`
  // asks for an answer that isn't empty.
  expect(await ask('any', 'Plants')).toMatchObject({
    title: 'Quiz on Plants (sample made without a language model)',
    questions: [...TYPES, ...TYPES].map(type => ({ type, answer: expect.stringMatching(/./) })),
  });
});

test('asks about the attached text, and never about a file that could not be read', async () => {
  // The two readable sentences are too few for four choices, so study facts fill up the list.
  // Those from the text come first, and question 0 asks about the first of them.
  const quiz = await ask(
    'any',
    '',
    attachedText('old.doc', '[Could not extract DOCX text: old.doc]'),
    attachedText('notes.pdf', 'Green leaves hold chlorophyll. Roots take water from below.'),
  );
  expect(quiz).toHaveProperty(
    'questions.0.question',
    expect.stringContaining('Green leaves hold __________.'),
  );
  expect(quiz).toHaveProperty('questions.0.answer', expect.stringMatching(/^[A-D]\. chlorophyll$/));
  // File names stand only in the marker lines, which must not become questions.
  expect(JSON.stringify(quiz)).not.toMatch(/old\.doc|notes\.pdf/);
});

test.each([
  ['example', 'summary', 'A summary is one'],
  ['summary', 'example', 'An example retells'],
])('a false statement about "%s" does not give itself away by its article', (term, other, start) => {
  const [fact, wrong] = [term, other].map(word => studyFacts('Plants').find(each => each.term === word)!);
  // Each number gives another seed, so among twenty items one should be false. The outcome is the
  // same in every run.
  const items = Array.from({ length: 20 }, (_, number) => sampleItem('True or False', fact, [wrong], number));
  expect(items.find(({ answer }) => answer === 'False')?.question).toMatch(new RegExp(`^${start}`));
});

test('refuses a request without a key as the service does', async () => {
  expect(await ask('', 'Plants')).toEqual([400, 'The request has no API key']);
});
