/*
 * Frames one document of the session's lesson over the window, picking it by its place in the list
 * and stopping with a console error if there is no usable embed address.
 */
import { html } from 'lit-html';
import { currentSession } from '../../core/session/session';
import { safeAddress, withInlinePlayback } from '../../domain/links';
import { openOverlay } from './overlay';

/** One material in a frame over the whole window. */
export function viewMaterial(index: number): void {
  const material = currentSession.lesson?.documents?.[index];
  // Only `embedUrl` counts here: a material that has just a `url` is not shown.
  const address = safeAddress(material?.embedUrl);
  if (!material || !address) {
    console.error('❌ This lesson has no such material, or it has no link');
    return;
  }
  openOverlay(
    'material-viewer-modal',
    close => html`
      <div class="viewer-header row">
        <h2>${material.name}</h2>
        <button class="btn" type="button" @click=${close}>Close</button>
      </div>
      <iframe
        title=${material.name}
        src=${withInlinePlayback(address)}
        allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture"
        allowfullscreen
      ></iframe>
    `,
    { label: material.name },
  );
}
