import { page } from '../../core/page';
import type { QuotaHandlers } from '../../domain/ai';
import { adviceOn, isKeyRefusal, needsQuotaDialog } from '../../domain/ai-advice';
import { type AssistantMode, NO_REPLY } from '../../domain/assistant/conversation';
import { detectLanguage } from '../../domain/assistant/language';
import { assistant } from '../state';
import { isOnDashboard } from '../visibility';
import { endDictation } from './dictation';
import { extractMemories } from './memories';
import { fillMessageField, messageField } from './message-field';
import { addMessage, recordTurn, scrollToBottom } from './messages';
import { callAPI } from './request';
import { chooseOwnKey, chooseWorkers } from './settings';
import { redraw, type view } from './view-state';

const THINKING_AFTER_MS = 700;

const QUOTA_HANDLERS: QuotaHandlers = {
  toolName: 'Ovrana Online AI Assistant',
  onUseWorkers: chooseWorkers,
  onUseGroq: key => chooseOwnKey('groq', key),
  onKeyUpdated: key => chooseOwnKey('google-custom', key),
  // Not through the message field: the teacher may have begun her next message there.
  onRetry() {
    const last = assistant.history.filter(({ role }) => role === 'user').at(-1);
    if (last && !assistant.isTyping) void ask(last.content);
  },
};

function showIndicator(indicator: typeof view.indicator): void {
  assistant.isTyping = assistant.isThinking = indicator !== null;
  redraw({ indicator });
  scrollToBottom();
}

function showFailure(error: Error): void {
  const { currentProvider: provider, customApiKey, groqApiKey } = assistant;
  const usesOwnKey = provider === 'groq' ? groqApiKey : provider !== 'workers' && customApiKey;
  // After a logout somebody else may be at the screen.
  if (isOnDashboard()) {
    if (needsQuotaDialog(error, provider))
      page.SharedApiKey?.handleQuotaExceeded({ ...QUOTA_HANDLERS, provider, failure: error });
    else if (usesOwnKey && isKeyRefusal(error))
      page.SharedApiKey?.openGuideModal(QUOTA_HANDLERS.onKeyUpdated, true);
  }
  // The platform's own key is none that the teacher could check.
  const advice = (usesOwnKey || !isKeyRefusal(error)) && adviceOn(error);
  addMessage(
    'assistant',
    `❌ Error communicating with AI: ${error.message}\n\n${advice || 'Please try again.'}`,
  );
  console.error('Ovrana Online AI Error:', error);
}

/** Puts an unanswered message back into the field, unless the next one is being typed or the teacher has logged out. */
function giveBack(message: string): void {
  if (!messageField().value && isOnDashboard()) fillMessageField(message);
}

async function ask(message: string): Promise<void> {
  if (messageField().value.trim() === message) {
    endDictation();
    fillMessageField('');
  }
  assistant.currentLanguage = detectLanguage(message);
  redraw({ showsSuggestions: false });
  addMessage('user', message);
  recordTurn('user', message);
  showIndicator('typing');
  const thinking = setTimeout(showIndicator, THINKING_AFTER_MS, 'thinking');
  // Clearing the chat begins another conversation, where the answer would stand without its question.
  const { history } = assistant;
  const isCleared = () => assistant.history !== history;
  try {
    const reply = await callAPI(message);
    if (isCleared()) return;
    addMessage('assistant', reply);
    if (reply === NO_REPLY) giveBack(message);
    extractMemories(message);
  } catch (error) {
    if (isCleared()) return;
    giveBack(message);
    showFailure(error as Error);
  } finally {
    clearTimeout(thinking);
    showIndicator(null);
  }
}

/** Sends the field's text. While an answer is awaited, the text stays where it is. */
export async function sendMessage(): Promise<void> {
  const message = messageField().value.trim();
  if (message && !assistant.isTyping) await ask(message);
}

export async function runPrompt(text: string, mode?: AssistantMode): Promise<void> {
  if (mode) assistant.currentMode = mode;
  // Not through the message field, which may hold half a question.
  if (!assistant.isTyping) await ask(text);
  else if (!messageField().value.trim()) fillMessageField(text);
}
