/*
 * Carries the chat's mode, language, engine and keys between the shared `assistant` state and one
 * localStorage entry. Setters change the state first and then write the whole of it, so a save
 * stores whatever the state holds at that moment. The keys held here are copies of shared ones,
 * and `renewKeys` brings them back into line.
 */
import { getGeminiKey, getGroqKey } from '../../core/device/ai-keys';
import { readJson, writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import type { AssistantSettings } from '../../domain/assistant/conversation';
import type { AssistantLanguage } from '../../domain/assistant/language';
import { assistant } from '../state';

export function saveSettings(): void {
  const settings: AssistantSettings = {
    mode: assistant.currentMode,
    language: assistant.currentLanguage,
    provider: assistant.currentProvider,
    apiKey: assistant.customApiKey,
    groqApiKey: assistant.groqApiKey,
  };
  writeKey('localStorage', TEACHER_KEYS.assistantSettings, JSON.stringify(settings));
}

export function loadSettings(): void {
  const stored = readJson<Partial<AssistantSettings>>('localStorage', TEACHER_KEYS.assistantSettings) ?? {};
  // Missing, empty and non-string values leave the current one in place, so a partial entry loads
  // without gaps.
  const textOr = <T>(value: T | undefined, usual: T) => (value && typeof value === 'string' ? value : usual);
  assistant.currentMode = textOr(stored.mode, assistant.currentMode);
  assistant.currentLanguage = textOr(stored.language, assistant.currentLanguage);
  assistant.currentProvider = textOr(stored.provider, assistant.currentProvider);
  assistant.customApiKey = textOr(stored.apiKey, assistant.customApiKey);
  // With no Groq key in this entry or in the state, the shared one steps in.
  assistant.groqApiKey = textOr(stored.groqApiKey, assistant.groqApiKey || getGroqKey());
}

export function setLanguage(language: AssistantLanguage): void {
  assistant.currentLanguage = language;
  saveSettings();
}

const OWN_KEYS = {
  'google-custom': { field: 'customApiKey', shared: getGeminiKey },
  groq: { field: 'groqApiKey', shared: getGroqKey },
} as const;

/** Keys that a full or blocked storage refused. They serve until the page is left. */
const unstoredKeys = new Set<string>();

export function chooseWorkers(): void {
  assistant.currentProvider = 'workers';
  saveSettings();
}

export function chooseOwnKey(provider: keyof typeof OWN_KEYS, key: string): void {
  const { field, shared } = OWN_KEYS[provider];
  assistant[field] = key || shared();
  // A mismatch right after the choice means that the shared entry does not hold this key. Noting
  // it keeps `renewKeys` from swapping it back.
  if (assistant[field] !== shared()) unstoredKeys.add(key);
  assistant.currentProvider = provider;
  saveSettings();
}

/** The shared entries decide: another tool may have replaced or removed a key that we hold a copy of. */
export function renewKeys(): void {
  for (const [provider, { field, shared }] of Object.entries(OWN_KEYS)) {
    const heldKey = assistant[field];
    if (!heldKey || heldKey === shared() || unstoredKeys.has(heldKey)) continue;
    // A held 'A' with a shared 'B' becomes 'B'. With no shared key left, an engine that ran on it
    // falls back to 'google-default'.
    assistant[field] = shared();
    if (!assistant[field] && assistant.currentProvider === provider)
      assistant.currentProvider = 'google-default';
    saveSettings();
  }
}
