/*
 * Sends a message with its conversation and context to the AI endpoint and returns the reply's
 * text. callAPI builds one request and hands it to post, which turns a refusal or an unreadable
 * reply into an error; that error decides whether a second server is tried with the same request.
 */
import { askAi } from '../../core/api/ai-request';
import { API_BASE_URL, PRODUCTION_ORIGIN } from '../../core/settings';
import { storage } from '../../core/store';
import { refusedRequest, UNREADABLE_REPLY } from '../../domain/ai-advice';
import {
  type AssistantChatRequest,
  replyText,
  type TimeOfDay,
  timeOfDay,
} from '../../domain/assistant/conversation';
import { assistant } from '../state';
import { renewKeys } from './settings';

/**
 * The limit is passed along with each try, so a call that needs both servers may wait up to 180
 * seconds.
 */
const LIMIT_MS = 90_000;
const SENT_TURNS = 10;
const SENT_MEMORIES = 15;

export const getTimeContext = (): TimeOfDay => timeOfDay(new Date().getHours());

/**
 * Only the latest entries are sent: of 14 turns, the last 10. An empty key goes out as null.
 */
const buildRequest = (message: string): AssistantChatRequest => ({
  message,
  history: assistant.history.slice(-SENT_TURNS),
  context: {
    section: assistant.currentSection,
    sectionLabel: assistant.currentSection,
    studentCount: storage.students.length,
    lessonCount: storage.lessons.length,
    resultCount: storage.results.length,
    memories: assistant.memories.slice(-SENT_MEMORIES),
    timeOfDay: getTimeContext(),
  },
  mode: assistant.currentMode,
  language: assistant.currentLanguage,
  provider: assistant.currentProvider,
  apiKey: assistant.customApiKey || null,
  groqApiKey: assistant.groqApiKey || null,
});

async function post(request: AssistantChatRequest, base: string): Promise<string> {
  const { ok, status, reply } = await askAi('ai-assistant-chat', request, LIMIT_MS, base);
  const reason = typeof reply?.error === 'string' ? reply.error : '';
  // The status is checked before the body, so a refusal without a readable body still reports its
  // status code.
  if (!ok) throw refusedRequest(reason, status, `Server error (${status})`);
  if (reply === null) throw new Error(UNREADABLE_REPLY);
  return replyText(reply.response);
}

const originOf = (address: string) => new URL(address, location.href).origin;

/** Asks our own server, then the production server if that is another one. Fails with the last try's error. */
export async function callAPI(message: string, production = PRODUCTION_ORIGIN): Promise<string> {
  // This comes first because buildRequest copies the keys as they stand at that moment.
  renewKeys();
  const request = buildRequest(message);
  try {
    // The await matters: without it a failed request would bypass the catch, and the second server
    // would never be asked.
    return await post(request, API_BASE_URL);
  } catch (error) {
    // Origins are compared, not whole addresses, so the same server under another path isn't asked
    // twice. A relative address counts as the page's own origin.
    if (!production || originOf(production) === originOf(API_BASE_URL)) throw error;
    return post(request, `${originOf(production)}/api`);
  }
}
