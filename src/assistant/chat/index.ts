/*
 * Gathers the chat's functions into one object, copies them onto the shared assistant object and
 * starts the chat. Settings, history and memories are loaded before the panel is built, so its
 * first drawing already shows them.
 */
import { detectLanguage } from '../../domain/assistant/language';
import { assistant } from '../state';
import { renderMarkdown } from './bubbles';
import { initVoiceRecognition, toggleVoiceRecording } from './dictation';
import * as memories from './memories';
import * as messages from './messages';
import { toggleFullscreen } from './open-close';
import { createWidget } from './panel';
import { speakText, stopSpeech } from './read-aloud';
import * as replyActions from './reply-actions';
import * as request from './request';
import * as sending from './send';
import { loadSettings, renewKeys, saveSettings, setLanguage } from './settings';
import { promptLibrary } from './suggestions';

export { closePanel, openPanel } from './open-close';

/**
 * ChatOperations is derived from this object, so whatever a spread module exports lands on
 * assistant and in the type. Where two names are equal, the later entry wins.
 */
const operations = {
  ...memories,
  ...messages,
  ...replyActions,
  ...request,
  ...sending,
  promptLibrary,
  detectLanguage,
  renderMarkdown,
  toggleFullscreen,
  toggleVoiceRecording,
  speakText,
  stopSpeech,
  loadSettings,
  saveSettings,
  setLanguage,
};

export type ChatOperations = typeof operations;

/** Completes `OvranaAI` and builds its panel, once. */
export function startChat(): void {
  if (document.getElementById('ovrana-ai-widget')) return;
  Object.assign(assistant, operations);
  loadSettings();
  renewKeys();
  messages.loadHistory();
  memories.loadMemories();
  createWidget();
  initVoiceRecognition();
}
