import { assistant, type Recogniser } from '../state';
import { fillMessageField } from './message-field';
import { redraw } from './view-state';

type SpeechWindow = Partial<Record<'SpeechRecognition' | 'webkitSpeechRecognition', new () => Recogniser>>;

const listeningLanguage = () => (assistant.currentLanguage === 'Filipino' ? 'fil-PH' : 'en-PH');

function setRecording(isRecording: boolean): void {
  assistant.isRecording = isRecording;
  redraw();
}

export function initVoiceRecognition(): void {
  const { SpeechRecognition, webkitSpeechRecognition } = window as SpeechWindow;
  const Recognition = SpeechRecognition ?? webkitSpeechRecognition;
  if (!Recognition) return;
  const recogniser = new Recognition();
  recogniser.continuous = false;
  recogniser.interimResults = true;
  recogniser.lang = listeningLanguage();
  recogniser.onresult = ({ results }) =>
    fillMessageField(Array.from(results, result => result[0].transcript).join(''));
  recogniser.onend = () => setRecording(false);
  recogniser.onerror = ({ error }) => {
    console.warn('Speech recognition error:', error);
    setRecording(false);
  };
  assistant.speechRecognition = recogniser;
}

export function stopDictation(): void {
  if (!assistant.isRecording) return;
  assistant.speechRecognition?.stop();
  setRecording(false);
}

function startDictation(recogniser: Recogniser): void {
  recogniser.lang = listeningLanguage();
  try {
    recogniser.start();
    setRecording(true);
  } catch (error) {
    // A recogniser that was just stopped refuses to start until it has ended.
    console.warn('Speech recognition error:', error);
  }
}

export function toggleVoiceRecording(): void {
  const recogniser = assistant.speechRecognition;
  if (!recogniser) alert('Voice input is not supported in this browser. Try Chrome, Safari, or Edge.');
  else if (assistant.isRecording) stopDictation();
  else startDictation(recogniser);
}
