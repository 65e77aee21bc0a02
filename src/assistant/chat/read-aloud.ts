import { spokenText } from '../../domain/assistant/reply';
import { assistant } from '../state';
import { redraw } from './view-state';

const NO_READER = 'Audio reader is not supported in this browser.';

function setSpeaking(utterance: SpeechSynthesisUtterance | null, speakingId = ''): void {
  assistant.currentSpeechUtterance = utterance;
  assistant.isSpeaking = utterance !== null;
  redraw({ speakingId });
}

export function stopSpeech(): void {
  if (!assistant.isSpeaking) return;
  setSpeaking(null);
  speechSynthesis.cancel();
}

/** Reads a reply aloud. While one is being read, any Listen button only stops it. */
export function speakText(text: string, btnId: string): void {
  if (!window.speechSynthesis) alert(NO_READER);
  else if (assistant.isSpeaking) stopSpeech();
  else {
    const utterance = new SpeechSynthesisUtterance(spokenText(text));
    // A cancelled utterance may report its end after the next one has begun.
    utterance.onend = utterance.onerror = ({ type }: Event) => {
      if (assistant.currentSpeechUtterance !== utterance) return;
      setSpeaking(null);
      // A browser on a system without a speech engine still has `speechSynthesis`, and fails each utterance.
      if (type === 'error' && !speechSynthesis.getVoices().length) alert(NO_READER);
    };
    setSpeaking(utterance, btnId);
    speechSynthesis.speak(utterance);
  }
}
