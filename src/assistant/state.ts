import type { AiProviderId } from '../domain/ai';
import type { AssistantMode, AssistantTurn } from '../domain/assistant/conversation';
import type { AssistantLanguage } from '../domain/assistant/language';
import type { TeacherMemory } from '../domain/assistant/memories';

/** The fields of `OvranaAI`. The stored ones are read when the chat is fetched. */
export const assistant = {
  isOpen: false,
  isFullscreen: false,
  /** a message is being answered */
  isTyping: false,
  isThinking: false,
  isRecording: false,
  isSpeaking: false,
  currentSpeechUtterance: null as SpeechSynthesisUtterance | null,
  speechRecognition: null as Recogniser | null,
  history: [] as AssistantTurn[],
  memories: [] as TeacherMemory[],
  currentSection: 'overview',
  currentMode: 'general' as AssistantMode,
  currentLanguage: 'English' as AssistantLanguage,
  currentProvider: 'google-default' as AiProviderId,
  customApiKey: '',
  groqApiKey: '',
};

/** What we use of the browser's `SpeechRecognition`, which the compiler's library doesn't describe. */
export interface Recogniser {
  continuous: boolean;
  interimResults: boolean;
  lang: string;
  onresult: ((event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void) | null;
  onerror: ((event: { error: string }) => void) | null;
  onend: (() => void) | null;
  start(): void;
  stop(): void;
}
