/*
 * Turns the text that a student handed in into the cell of the results table, with an Open link
 * for a web address and a Preview button where a preview address can be made. The button passes
 * the text on encoded, and _previewDriveLink decodes it, derives the address again and shows it in
 * a dialog.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import { addressIn, toDrivePreviewUrl } from '../../domain/links';
import { closeLabDialog, openLabDialog } from '../dialog';
import { videoFrame } from '../video-frame';

const DIALOG = 'mlab-drive-preview';

/**
 * Expects text from encodeURIComponent; with a bare one, a stray percent sign would make the
 * decoding throw.
 */
export function _previewDriveLink(encodedUrl: string): void {
  const address = toDrivePreviewUrl(decodeURIComponent(encodedUrl));
  if (!address) {
    alert('This link cannot be previewed inside the dashboard. Use Open to view it.');
    return;
  }
  openLabDialog(DIALOG, {
    title: 'Preview',
    body: videoFrame(address, "The student's file"),
    close: () => closeLabDialog(DIALOG),
  });
}

/** Students may hand in any text. Only a web address becomes a link; everything else is shown as typed. */
export function submittedLink(text?: string): TemplateResult {
  if (!text) return html`<span class="soft">No link</span>`;
  const address = addressIn(text);
  return html`
    ${address === text ? nothing : html`<span class="mlab-link-text">${text}</span>`}
    ${
      address
        ? html`<a class="btn btn-quiet" href=${address} target="_blank" rel="noopener noreferrer">Open</a>`
        : nothing
    }
    ${
      toDrivePreviewUrl(text)
        ? html`
          <button
            class="btn btn-quiet"
            type="button"
            @click=${() => _previewDriveLink(encodeURIComponent(text))}
          >
            Preview
          </button>
        `
        : nothing
    }
  `;
}
