import { html, render } from 'lit-html';

/**
 * Keeps a form's button busy while its request runs. The returned function gives the button back; call it
 * before anything is shown.
 */
export function busyButton(button: HTMLButtonElement | null, label: string): () => void {
  if (!button) return () => {};
  const before = [...button.childNodes];
  const { disabled } = button;
  const hadFocus = document.activeElement === button;
  const busy = document.createElement('span');
  render(html`<span class="spinner" aria-hidden="true"></span> ${label}`, busy);
  button.disabled = true;
  button.replaceChildren(busy);
  return () => {
    button.replaceChildren(...before);
    button.disabled = disabled;
    // A disabled button loses the focus, and keyboards would begin at the top again.
    if (hadFocus && document.activeElement === document.body) button.focus({ preventScroll: true });
  };
}

export function setButtonLoading(button: HTMLElement, isLoading: boolean, originalText = ''): void {
  button.classList.toggle('btn-loading', isLoading);
  if (isLoading) {
    const text = document.createElement('span');
    text.className = 'btn-text';
    text.textContent = button.dataset.originalText = button.textContent ?? '';
    button.replaceChildren(text);
  } else {
    button.textContent = button.dataset.originalText ?? originalText;
  }
}
