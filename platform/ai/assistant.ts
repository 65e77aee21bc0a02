/*
 * Answers the teacher's chat with a sample reply built from the request alone. The message is
 * stripped of square brackets, then repeated in the reply and searched for words that name a page
 * or a quiz; each find adds a line with an action tag. `aiEndpoint` takes the builder and makes
 * the route of it.
 */
import type { Hono } from 'hono';
import { memoriesOf, memoryLabel } from '../../src/domain/assistant/memories';
import { isMap } from '../../src/domain/basics/wire';
import { refuse, text } from '../body';
import type { Records, Row } from '../records';
import { aiEndpoint } from './endpoint';
import { SAMPLE_NOTICE } from './usage';

/**
 * Each pattern that matches adds its own tag, in this order, so one message can offer several
 * pages. The lookahead leaves "lesson plan" to the generator below instead of the list of lessons.
 * The patterns carry no `g` flag, with which `test` would remember its position from one request
 * to the next.
 */
const DESTINATIONS: [names: RegExp, target: string, label: string][] = [
  [/\b(results?|resulta)\b/i, 'results', 'Open Results'],
  [/\b(monitor\w*|in[- ]progress)\b/i, 'monitoring', 'Open Live Monitoring'],
  [/\b(students?|roster|estudyante|mag-aaral)\b/i, 'students', 'Open Students'],
  [/\b(lessons?|aralin)\b(?! (plan|exemplar))/i, 'lessons', 'Open Lessons'],
  [/\bitem[- ](analysis|difficulty)\b/i, 'item-analysis', 'Open Item Analysis'],
  [/\b(not[- ]taken|unassessed)\b/i, 'not-taken', 'Open Not Taken'],
  [/\b(sivra|lesson plans?)\b/i, 'sivra', 'Open the SIVRA Lesson Plan Generator'],
  [/\bexemplars?\b/i, 'exemplar', 'Open the Lesson Exemplar Generator'],
  [/\b(pptx?|powerpoint|slides?|presentations?)\b/i, 'ppt', 'Open Lesson Plan to PPT'],
];

/** One line without square brackets, so that a teacher's words can't become an action tag. */
const quoted = (value: unknown) => text(value).replace(/[[\]]/g, '').replace(/\s+/g, ' ').trim();

function quizTags(message: string): string[] {
  // Without a word for questions or a quiz there is no tag, whatever numbers the message holds.
  if (!/\b(questions?|quiz\w*|tanong|pagsusulit)\b/i.test(message)) return [];
  // Takes the first number, and as the topic the words after "about" up to the end of the
  // sentence: "Write 10 questions about fractions. Thanks" gives 10 and `fractions`. "Gawa ka ng
  // quiz" has neither and gives 5 and `Quiz`.
  const count = /\d+/.exec(message)?.[0] ?? 5;
  const topic = /\b(?:about|on|tungkol sa) ([^.?!]+)/i.exec(message)?.[1].trim() || 'Quiz';
  return [`[[ACTION:INSERT_QUIZ|count=${count}|topic=${topic}]]`];
}

function sampleReply(request: Row): string {
  if (!text(request.message)) refuse(400, 'A message is required');
  // Cleaned before the tags are added, because those are written in the same brackets.
  const message = quoted(request.message);
  const context = isMap(request.context) ? request.context : {};
  // What isn't a number, such as a missing field, counts as 0.
  const count = (value: unknown) => Number(text(value)) || 0;
  return [
    SAMPLE_NOTICE,
    '',
    `You asked: "${message}"`,
    '',
    '### What I know of your class',
    `- **Students:** ${count(context.studentCount)}`,
    `- **Lessons:** ${count(context.lessonCount)}`,
    `- **Results:** ${count(context.resultCount)}`,
    ...memoriesOf(context.memories).map(
      ({ type, value }) => `- **${quoted(memoryLabel(type))}:** ${quoted(value)}`,
    ),
    ...DESTINATIONS.filter(([names]) => names.test(message)).map(
      ([, target, label]) => `[[ACTION:NAVIGATE|target=${target}|label=${label}]]`,
    ),
    ...quizTags(message),
  ].join('\n');
}

/** The teacher's chat assistant. */
export const assistantChat = (records: Records): Hono =>
  aiEndpoint(records, 'ai-assistant-chat', request => ({ response: sampleReply(request) }));
