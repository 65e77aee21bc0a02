/*
 * Answers quiz prompts in the form of a Gemini `generateContent` reply. `quizService` checks the
 * request and splits its parts into prompt and attachments. `sampleQuiz` reads the settings from
 * labeled lines of the prompt, gathers facts and makes the items. The quiz travels as JSON text
 * within the reply, so the caller has to parse it a second time.
 */
import { Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import { TOPIC_FROM_FILES } from '../../src/domain/tools/quiz-prompt';
import { readBody, refuse, text } from '../body';
import { factsIn, sampleItem, studyFacts } from './quiz-items';

const MAX_ITEMS = 100;
const BLOOM_LEVELS = ['Remembering', 'Understanding', 'Applying', 'Analyzing', 'Evaluating', 'Creating'];

function sampleQuiz(prompt: string, attachments: string[]) {
  // Gives the rest of the first line that starts with the label, or an empty string. The label
  // goes into the pattern unescaped.
  const line = (label: string) => new RegExp(`^${label}: (.*)$`, 'm').exec(prompt)?.[1].trim() ?? '';
  const count = Math.min(Number.parseInt(line('Number of Items'), 10), MAX_ITEMS);
  // Written as a negation because a missing number gives NaN, which fails every comparison.
  if (!(count > 0) || !line('Question Types'))
    refuse(400, 'The local platform answers only requests for a quiz');
  const types = line('Question Types').split(', ');
  // When the topic is left to the files, the subject takes its place.
  const topic = line('Topic/Learning Competency').replace(TOPIC_FROM_FILES, '') || line('Subject');
  const bloom = line("Bloom's Taxonomy Level");

  const source = attachments
    .join('\n\n')
    .replace(/^(--- (CONTENT FROM|END OF) |\[Could not extract ).*$/gm, '');
  const sourceFacts = factsIn(source);
  // An item needs four different terms.
  const studyQuestions = studyFacts(topic).filter(
    ({ term }) => !sourceFacts.some(fact => fact.term.toLowerCase() === term),
  );
  // Two facts from the text, for example, are followed by up to eleven study facts.
  const facts = sourceFacts.length >= 4 ? sourceFacts : [...sourceFacts, ...studyQuestions];

  const questions = Array.from({ length: count }, (_, i) => {
    // The list wraps around: with five facts, the fourth item takes numbers 4, 5, 1 and 2. At
    // least four facts are there, so the four differ.
    const [fact, ...others] = [0, 1, 2, 3].map(offset => facts[(i + offset) % facts.length]);
    const type = types[i % types.length];
    // A level outside the list makes the items go through all six in turn.
    const bloomLevel = BLOOM_LEVELS.includes(bloom) ? bloom : BLOOM_LEVELS[i % BLOOM_LEVELS.length];
    return { number: i + 1, type, ...sampleItem(type, fact, others, i + 1), bloomLevel };
  });
  return {
    title: `Quiz on ${topic} (sample made without a language model)`,
    questions,
    totalPoints: questions.reduce((sum, { points }) => sum + points, 0),
  };
}

/** Stands in for the outside AI service that the quiz generator calls. Any model and key will do; none is kept. */
export function quizService(): Hono {
  return new Hono()
    .post('/models/:method', async c => {
      if (!c.req.param('method').endsWith(':generateContent')) refuse(404, 'There is no such method');
      if (!c.req.header('x-goog-api-key')) refuse(400, 'The request has no API key');
      const { contents } = (await readBody(c)) as { contents?: { parts?: unknown }[] };
      const parts = contents?.[0]?.parts;
      if (!Array.isArray(parts)) refuse(400, 'The request has no contents');
      // An empty list of parts gives an empty prompt, which `sampleQuiz` refuses for want of a
      // number of items.
      const [prompt = '', ...attachments] = parts.map(part => text(part?.text));
      const reply = { text: JSON.stringify(sampleQuiz(prompt, attachments)) };
      return c.json({ candidates: [{ content: { role: 'model', parts: [reply] }, finishReason: 'STOP' }] });
    })
    .onError((error, c) => {
      // Refusals get the error body that the caller reads; anything else is thrown on.
      if (!(error instanceof HTTPException)) throw error;
      return c.json({ error: { code: error.status, message: error.message } }, error.status);
    });
}
