/*
 * Opens, closes and enlarges the panel. Opening and closing both pass through setOpen, which keeps
 * the open state, the back handling, the panel and the floating button in step. Closing also ends
 * reading aloud and dictation.
 */
import { storage } from '../../core/store';
import { greeting } from '../../domain/assistant/conversation';
import { closeOnBack } from '../../ui/close-on-back';
import { drawFloatingButton, floatingButton } from '../floating-button';
import { assistant } from '../state';
import { stopDictation } from './dictation';
import { messageField } from './message-field';
import { addMessage, scrollToBottom } from './messages';
import { stopSpeech } from './read-aloud';
import { redraw } from './view-state';

const panel = () => document.getElementById('ovrana-ai-widget');

/** The width at which chat.css lets the panel cover the page. */
export const coversPage = (): boolean => matchMedia('(max-width: 768px)').matches;

let releaseBack = () => {};

function setOpen(isOpen: boolean): void {
  assistant.isOpen = isOpen;
  // The previous hold is let go before another is taken, so opening twice doesn't leave two
  // behind.
  releaseBack();
  if (isOpen && coversPage()) releaseBack = closeOnBack(closePanel);
  redraw();
  drawFloatingButton();
}

export function openPanel(): void {
  setOpen(true);
  // addMessage records the greeting, so the history is no longer empty and the next opening adds
  // none.
  if (!assistant.history.length) addMessage('assistant', greeting(storage.currentTeacher?.name || 'Teacher'));
  scrollToBottom();
  // On a phone the field would bring up the keyboard over the greeting.
  (coversPage() ? panel() : messageField())?.focus();
}

export function closePanel(): void {
  // This has to be read before the panel is hidden, as hiding it takes the focus away. Focus that
  // was elsewhere on the page is left where it is.
  const hadFocus = panel()?.contains(document.activeElement);
  setOpen(false);
  stopSpeech();
  stopDictation();
  if (hadFocus) floatingButton()?.focus();
}

export function toggleFullscreen(): void {
  assistant.isFullscreen = !assistant.isFullscreen;
  redraw();
  scrollToBottom();
}
