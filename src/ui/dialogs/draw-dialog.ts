import { render, type TemplateResult } from 'lit-html';

/**
 * A dialog that is on no page before somebody needs it. Its heading has the id `<id>-title`; for `backdrop`
 * see `initializeModalOverlayHandler`.
 */
export function drawDialog(id: string, content: TemplateResult, backdrop?: 'static' | 'close'): HTMLElement {
  let dialog = document.getElementById(id);
  if (!dialog) {
    dialog = document.createElement('div');
    dialog.id = id;
    dialog.className = 'modal';
    dialog.setAttribute('role', 'dialog');
    dialog.setAttribute('aria-modal', 'true');
    dialog.setAttribute('aria-labelledby', `${id}-title`);
    if (backdrop) dialog.dataset.backdrop = backdrop;
    document.body.append(dialog);
  }
  render(content, dialog);
  return dialog;
}
