/*
 * Draws the whole chat panel from the shared assistant and view state, and handles its keys.
 * createWidget registers one render function; after that, controls call functions that change the
 * state and redraw, and lit-html updates the same elements in place. Nothing here changes the
 * elements by hand, so whatever should appear has to be in that state first.
 */
import { byId } from '../../ui/elements';
import './chat.css';
import brain from 'icon:brain';
import expand from 'icon:expand';
import exportSign from 'icon:file-export';
import microphone from 'icon:microphone';
import plane from 'icon:paper-plane';
import robot from 'icon:robot';
import bin from 'icon:trash-can';
import cross from 'icon:xmark';
import { html, nothing, render } from 'lit-html';
import { keepFocusInside } from '../../ui/dialogs/dialog';
import { assistant } from '../state';
import { bubble } from './bubbles';
import { toggleVoiceRecording } from './dictation';
import { iconButton } from './icon-button';
import { renderMemoriesList, toggleMemoryModal } from './memories';
import { fitMessageField } from './message-field';
import { clearChat, exportChat } from './messages';
import { closePanel, coversPage, toggleFullscreen } from './open-close';
import { sendMessage } from './send';
import { renderSuggestions } from './suggestions';
import { onRedraw, redraw, view } from './view-state';

/**
 * These templates hold no changing values, so they are built once and reused by each drawing.
 */
const INDICATORS = {
  typing: html`<div id="ovrana-ai-typing" class="ovrana-ai-indicator row soft" role="img" aria-label="Waiting for the answer"><span>●</span><span>●</span><span>●</span></div>`,
  thinking: html`<div id="ovrana-ai-thinking" class="ovrana-ai-indicator row soft">${brain} Thinking</div>`,
};

function onPanelKey(event: KeyboardEvent): void {
  // Escape closes one layer at a time: first the memory drawer if it is open, and on the next
  // press the panel.
  if (event.key === 'Escape') (view.showsMemories ? toggleMemoryModal : closePanel)();
  // Tab is held inside only while the panel covers the page; on wider screens it may move on to
  // the page's own controls.
  if (event.key === 'Tab' && coversPage()) keepFocusInside(event.currentTarget as HTMLElement, event);
}

/** The panel leaves the page usable, so Tab can reach a control beneath it. */
function uncoverFocus({ key, target }: KeyboardEvent): void {
  const widget = byId('ovrana-ai-widget');
  // By the time Tab is released the focus has already moved, so the target is the control that was
  // reached.
  if (key !== 'Tab' || !assistant.isOpen || widget.contains(target as Element)) return;
  const { x, y, width, height } = (target as Element).getBoundingClientRect();
  // The middle of the control decides: one at 100, 200 that is 40 wide and 20 high is tested at
  // 120, 210. If the panel is what lies on top there, it closes. The body is left out because
  // focus on it means that no control was reached.
  if (target !== document.body && widget.contains(document.elementFromPoint(x + width / 2, y + height / 2)))
    closePanel();
}

function onFieldKey(event: KeyboardEvent): void {
  // Shift+Enter keeps its usual new line, and an Enter that confirms a word in an input method
  // must not send the message.
  if (event.key !== 'Enter' || event.shiftKey || event.isComposing) return;
  event.preventDefault();
  void sendMessage();
}

/** Asks first, since on phones this button is right beside Close. */
function askToClear(): void {
  // Only a message from the teacher is worth a question; a greeting or a mode notice alone is
  // cleared at once.
  const isWorthAsking = view.bubbles.some(({ role }) => role === 'user');
  if (!isWorthAsking || confirm("Clear this conversation? It can't be brought back.")) clearChat();
}

const header = () =>
  html`<div class="ovrana-ai-header row nowrap">
    <h2 id="ovrana-ai-title" class="row nowrap">${robot} Ovrana Online AI Assistant</h2>
    ${iconButton('Teacher Memory Profile', brain, toggleMemoryModal, 'ovrana-ai-wide-only ovrana-ai-open-memories')}
    ${iconButton('Export Conversation', exportSign, exportChat, 'ovrana-ai-wide-only')}
    ${iconButton('Fullscreen / Expand', expand, toggleFullscreen, 'ovrana-ai-expand')}
    ${iconButton('Clear Chat', bin, askToClear)}
    ${iconButton('Close', cross, closePanel)}
  </div>`;

/**
 * The text area has no bound value, so redraws during typing or dictation leave its text alone.
 * Send is marked with aria-disabled rather than disabled: it keeps its focus while an answer is
 * awaited, and a click on it still reaches sendMessage.
 */
const inputRow = () =>
  html`<div id="ovrana-ai-input-wrap" class="row nowrap">
    <button id="ovrana-ai-mic" class="btn btn-quiet btn-icon ${assistant.isRecording ? 'recording' : ''}" type="button"
      title="Speak prompt (Voice Dictation)" aria-label="Speak prompt (Voice Dictation)"
      aria-pressed=${assistant.isRecording} @click=${toggleVoiceRecording}>${microphone}</button>
    <textarea id="ovrana-ai-input" class="input" dir="auto" rows="1" aria-label="Your message" enterkeyhint="send"
      placeholder="Ask your AI Assistant anything..." @keydown=${onFieldKey} @input=${fitMessageField}></textarea>
    <button id="ovrana-ai-send" class="btn btn-primary btn-icon" type="button" aria-label="Send"
      aria-disabled=${assistant.isTyping} @click=${sendMessage}>${plane}</button>
  </div>`;

/** After a reload the panel is empty, but each request still carries the stored conversation. */
const emptyText = () =>
  assistant.history.length
    ? 'Your last conversation is not shown, but the assistant still knows it. "Clear Chat" makes it forget.'
    : 'Ask a question, or tap a suggestion below.';

/**
 * The memory drawer stands beside the chat part, not inside it, because that part becomes inert
 * while the drawer is open. A closed panel is hidden but stays in the document, so a half-written
 * message survives closing.
 */
const panel = () =>
  html`<div id="ovrana-ai-widget" class="no-print ${assistant.isFullscreen ? 'fullscreen' : ''}" role="dialog"
    aria-labelledby="ovrana-ai-title" tabindex="-1" ?hidden=${!assistant.isOpen} @keydown=${onPanelKey}>
    <div class="ovrana-ai-chat" ?inert=${view.showsMemories}>
      ${header()}
      <h3 id="ovrana-ai-log-title" class="visually-hidden">Conversation</h3>
      <div id="ovrana-ai-messages" class="small" role="log" aria-labelledby="ovrana-ai-log-title" tabindex="0">
        ${view.bubbles.length ? view.bubbles.map(bubble) : html`<p class="empty-state">${emptyText()}</p>`}
        ${view.indicator ? INDICATORS[view.indicator] : nothing}
      </div>
      ${renderSuggestions()}
      ${inputRow()}
    </div>
    ${renderMemoriesList()}
  </div>`;

export function createWidget(): void {
  // The panel gets a container of its own, so lit-html manages nothing else in the body.
  const host = document.body.appendChild(document.createElement('div'));
  // The drawing function must be registered before the first redraw, which puts the panel on the
  // page.
  onRedraw(() => render(panel(), host));
  redraw();
  // The listener sits on the document because the focus it looks for is outside the panel, where
  // the panel's own key handler hears nothing.
  document.addEventListener('keyup', uncoverFocus);
}
