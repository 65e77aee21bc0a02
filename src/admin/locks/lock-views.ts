import lock from 'icon:lock';
import { html, render } from 'lit-html';

const ID = 'feature-lock-modal';
/** Visitors are taken back at once. The note stays for those whose tab has no earlier page. */
const LEAVE_AFTER_MS = 100;

/** A native dialog: it lies above our own, such as the assessment's instructions, and leaves them open. */
export function showLockModal(note: string, exit?: { label: string; run(): void }): void {
  document.getElementById(ID)?.remove();
  const dialog = Object.assign(document.createElement('dialog'), { id: ID });
  const close = exit?.run ?? (() => dialog.close());
  dialog.setAttribute('aria-labelledby', `${ID}-title`);
  render(
    html`<div class="stack">
      <span class="symbol danger lock-symbol">${lock}</span>
      <h2 id="${ID}-title">Feature Locked</h2>
      <p>${note}</p>
      <button class="btn btn-primary" type="button" @click=${close}>${exit?.label ?? 'Got it'}</button>
    </div>`,
    dialog,
  );
  dialog.onclick = ({ target }) => target === dialog && close();
  // Browsers let a second Escape close any dialog, and behind this one a locked page is blank.
  dialog.onclose = () => (exit ? dialog.showModal() : dialog.remove());
  // Escape and Tab must not reach the dialog below.
  dialog.onkeydown = event => event.stopPropagation();
  document.body.append(dialog);
  dialog.showModal();
  // The button takes the focus, but a long note is read from its beginning.
  dialog.scrollTop = 0;
}

/** A card stays locked until the page is loaded again. */
export function lockCard(card: HTMLElement, note: string): void {
  card.dataset.lockNote = note;
  if (card.dataset.locked) return;
  card.dataset.locked = 'true';
  const badge = Object.assign(document.createElement('span'), { className: 'feature-lock-badge' });
  render(html`<span class="badge danger">${lock} Locked</span>`, badge);
  card.append(badge);
  // Enter on a link is a click too.
  card.addEventListener('click', event => {
    event.preventDefault();
    showLockModal(card.dataset.lockNote!);
  });
}

export function turnVisitorAway(note: string, goBack: (isPressed: boolean) => void): void {
  showLockModal(note, { label: 'Go Back', run: () => goBack(true) });
  document.body.classList.add('page-locked');
  setTimeout(goBack, LEAVE_AFTER_MS, false);
}
