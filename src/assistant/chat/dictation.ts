import { assistant, type Recogniser } from '../state';
import { fillMessageField, messageField } from './message-field';
import { redraw } from './view-state';

type SpeechWindow = Partial<Record<'SpeechRecognition' | 'webkitSpeechRecognition', new () => Recogniser>>;

const listeningLanguage = () => (assistant.currentLanguage === 'Filipino' ? 'fil-PH' : 'en-PH');

/** The field's text when the dictation began. Null once that message is sent: browsers report the last words late. */
let typedBefore: string | null = null;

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
  recogniser.onresult = ({ results }) => {
    if (typedBefore === null) return;
    const heard = Array.from(results, result => result[0].transcript).join('');
    fillMessageField([typedBefore, heard.trim()].filter(Boolean).join(' '));
  };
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

/** For a message that is being sent: words that are recognised later no longer go into the field. */
export function endDictation(): void {
  typedBefore = null;
  stopDictation();
}

function startDictation(recogniser: Recogniser): void {
  recogniser.lang = listeningLanguage();
  typedBefore = messageField().value.trim();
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
