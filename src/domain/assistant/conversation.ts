/*
 * Holds the shapes and texts of the assistant's conversation: what is set, what is sent with a
 * message, and what is shown or exported. turnsOf and replyText take values of unknown type from
 * outside and reduce them to turns and text that the rest can use. A stored role other than "user"
 * is read as the assistant's.
 */
import type { AiProviderId } from '../ai';
import { rowsIn } from '../basics/wire';
import type { AssistantLanguage } from './language';
import type { TeacherMemory } from './memories';

export interface AssistantTurn {
  role: 'user' | 'assistant';
  content: string;
}

export const MODE_NAMES = {
  general: 'AI Assistant',
  matatag: 'MATATAG & SIVRA Mode',
  item_analysis: 'Diagnostic Coach Mode',
  admin: 'Admin & Scribe Mode',
};

/**
 * Derived from the names above, so a mode added there is allowed here as well.
 */
export type AssistantMode = keyof typeof MODE_NAMES;
export type TimeOfDay = 'morning' | 'afternoon' | 'evening' | 'night';

export interface AssistantSettings {
  mode: AssistantMode;
  language: AssistantLanguage;
  provider: AiProviderId;
  apiKey: string;
  groqApiKey: string;
}

/**
 * Travels with a request beside the message and its history, and describes the teacher's situation
 * at that moment.
 */
export interface AssistantChatContext {
  section: string;
  sectionLabel: string;
  studentCount: number;
  lessonCount: number;
  resultCount: number;
  memories: TeacherMemory[];
  timeOfDay: TimeOfDay;
}

/**
 * Mode, language and provider keep the types of the settings. The two keys differ: here they may
 * be null, while the settings hold a text.
 */
export interface AssistantChatRequest extends Pick<AssistantSettings, 'mode' | 'language' | 'provider'> {
  message: string;
  history: AssistantTurn[];
  context: AssistantChatContext;
  apiKey: string | null;
  groqApiKey: string | null;
}

/**
 * Expects an hour from 0 to 23. The lower limits belong to the later part: 12 is afternoon, 17
 * evening and 21 night. The hours after midnight count as morning, so 3 gives "morning".
 */
export function timeOfDay(hour: number): TimeOfDay {
  if (hour < 12) return 'morning';
  if (hour < 17) return 'afternoon';
  return hour < 21 ? 'evening' : 'night';
}

/** The sound turns of a stored history. */
export const turnsOf = (stored: unknown): AssistantTurn[] =>
  rowsIn(stored)
    .filter(({ content }) => typeof content === 'string')
    .map(({ role, content }) => ({ role: role === 'user' ? 'user' : 'assistant', content }));

export const NO_REPLY = 'No response received.';

/**
 * A number is accepted as a reply, so 0 becomes "0". Blank text and other types give NO_REPLY,
 * while a real reply keeps its surrounding spaces.
 */
export function replyText(response: unknown): string {
  const text = typeof response === 'string' || typeof response === 'number' ? String(response) : '';
  return text.trim() ? text : NO_REPLY;
}

/**
 * The text is Markdown, and the empty strings become the blank lines that separate its paragraphs.
 */
export const greeting = (name: string): string =>
  [
    `👋 Kamusta, ${name}! I'm your **Ovrana Online AI Assistant**.`,
    '',
    'I can help you with:',
    '',
    '📘 **MATATAG & SIVRA** — 5-session daily masterworks, 4As + GRR flow, and MELCs unpacking',
    '📊 **Item Analysis & Diagnostics** — student scores, discrimination indices, and remediation plans',
    '📝 **DepEd Scribe** — parent letters, PPST classroom observation notes, and rubrics',
    '⚡ **Direct Actions** — insert quiz items directly into your lessons, open tools, or monitor live exams.',
    '',
    'Tap any suggestion below or speak with your mic 🎙️!',
  ].join('\n');

/** The exported conversation, as Markdown. */
export function conversationLog(history: AssistantTurn[], date: string): string {
  // A turn ends with its own rule and blank line, so the turns are joined without a separator. An
  // empty history leaves just the title and the date.
  const turns = history.map(
    ({ role, content }) =>
      `### ${role === 'user' ? 'Teacher' : 'Ovrana Online AI Assistant'}:\n${content}\n\n---\n\n`,
  );
  return `# Ovrana Online AI Assistant Conversation Log\nDate: ${date}\n\n${turns.join('')}`;
}
