/*
 * Keeps the conversation in two forms: view.bubbles is what the panel draws, and assistant.history
 * is what gets stored and sent along with requests. An assistant bubble is also recorded as a
 * turn, while a user bubble is only drawn. Changes to the history are stored by merging them with
 * what storage holds at that moment.
 */
import { readJson, writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { download } from '../../core/files/download';
import {
  type AssistantMode,
  type AssistantTurn,
  conversationLog,
  MODE_NAMES,
  turnsOf,
} from '../../domain/assistant/conversation';
import { assistant } from '../state';
import { stopSpeech } from './read-aloud';
import { saveSettings } from './settings';
import { redraw, view } from './view-state';

const STORED_TURNS = 25;

const storedTurns = () => turnsOf(readJson('localStorage', TEACHER_KEYS.assistantHistory));

/** The turns of this tab's conversation that are stored. */
let savedTurns: AssistantTurn[] = [];

/** Stores only what was added or cleared here: another tab's conversation may stand there too. */
export function saveHistory(): void {
  const { history } = assistant;
  // Within this tab turns are compared as objects, but stored ones are parsed afresh and can only
  // be matched by their JSON. Replacing a turn with an equal copy would count as clearing one and
  // adding another.
  const cleared = new Set(
    savedTurns.filter(turn => !history.includes(turn)).map(turn => JSON.stringify(turn)),
  );
  const turns = [
    ...storedTurns().filter(turn => !cleared.has(JSON.stringify(turn))),
    ...history.filter(turn => !savedTurns.includes(turn)),
  ];
  // Of 24 stored and 3 new turns, the latest 25 are kept. If the write fails, savedTurns stays as
  // it was and the next save tries the same turns again.
  if (writeKey('localStorage', TEACHER_KEYS.assistantHistory, JSON.stringify(turns.slice(-STORED_TURNS))))
    savedTurns = [...history];
}

export function loadHistory(): void {
  assistant.history = storedTurns();
  // This must be a copy: recordTurn pushes into the history array itself, and with a shared array
  // each new turn would look saved already.
  savedTurns = [...assistant.history];
}

export function recordTurn(role: AssistantTurn['role'], content: string): void {
  assistant.history.push({ role, content });
  saveHistory();
}

export function scrollToBottom(): void {
  const area = document.getElementById('ovrana-ai-messages');
  if (area) area.scrollTop = area.scrollHeight;
}

/** Draws a bubble. Only the assistant's turns are recorded here; the teacher's are when they are sent. */
export function addMessage(role: AssistantTurn['role'], content: string): void {
  view.bubbles.push({ id: `ai-msg-${Date.now()}-${Math.floor(Math.random() * 1000)}`, role, content });
  // This runs before the turn is recorded, so a greeting in an empty conversation leaves the
  // suggestions visible.
  redraw({ showsSuggestions: view.showsSuggestions && !assistant.history.length });
  scrollToBottom();
  if (role !== 'user') recordTurn('assistant', content);
}

export function setMode(mode: AssistantMode): void {
  assistant.currentMode = mode;
  saveSettings();
  addMessage(
    'assistant',
    `Switched to **${MODE_NAMES[mode] ?? mode}**. How can I assist you with your class?`,
  );
}

export function exportChat(): void {
  if (!assistant.history.length) {
    alert('No conversation to export.');
    return;
  }
  const log = conversationLog(assistant.history, new Date().toLocaleString());
  download(log, `Ovrana-AI-Chat-${Date.now()}.md`, 'text/markdown');
}

export function clearChat(): void {
  // The Listen button that would stop the reading goes with its bubble.
  stopSpeech();
  assistant.history = [];
  // With the history empty, each turn in savedTurns counts as cleared and is taken out of storage.
  // The notice added below then becomes the first turn of the new conversation.
  saveHistory();
  redraw({ bubbles: [], showsSuggestions: true });
  addMessage('assistant', 'Chat cleared. What can I help you create or plan next?');
}
