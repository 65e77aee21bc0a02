import { spokenText } from '../../domain/assistant/reply';
import { assistant } from '../state';
import { redraw } from './view-state';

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
  if (!window.speechSynthesis) alert('Audio reader is not supported in this browser.');
  else if (assistant.isSpeaking) stopSpeech();
  else {
    const utterance = new SpeechSynthesisUtterance(spokenText(text));
    // A cancelled utterance may report its end after the next one has begun.
    utterance.onend = utterance.onerror = () => {
      if (assistant.currentSpeechUtterance === utterance) setSpeaking(null);
    };
    setSpeaking(utterance, btnId);
    speechSynthesis.speak(utterance);
  }
}
