/*
 * Adds the button that opens the assistant and draws its icon and `aria-expanded` from
 * `assistant.isOpen`; whoever changes that flag must call `drawFloatingButton` again, as nothing
 * here watches it.
 */
import './floating-button.css';
import robot from 'icon:robot';
import cross from 'icon:xmark';
import { html, render } from 'lit-html';
import { assistant } from './state';

export const floatingButton = (): HTMLElement | null => document.getElementById('ovrana-ai-fab');

export function drawFloatingButton(): void {
  const button = floatingButton();
  if (!button) return;
  button.setAttribute('aria-expanded', String(assistant.isOpen));
  render(
    html`${assistant.isOpen ? cross : robot}<span class="ovrana-ai-fab-label">AI Assistant</span>`,
    button,
  );
}

export function createFloatingButton(onPress: () => void): void {
  // The button's own display is set inline, so the wrapper is what keeps it off paper.
  const wrapper = document.createElement('div');
  wrapper.className = 'no-print';
  render(
    html`<button id="ovrana-ai-fab" type="button" title="AI Teaching Assistant"
      aria-label="Open Ovrana Online AI Assistant" @click=${onPress}></button>`,
    wrapper,
  );
  document.body.append(wrapper);
  // Has to follow the append: the button is looked up in the document, and before that the draw
  // would return with nothing done.
  drawFloatingButton();
}
