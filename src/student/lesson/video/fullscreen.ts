/*
 * Switches the video wrapper in and out of fullscreen and keeps its button in step, with the
 * prefixed webkit calls where the standard ones are missing. Nothing remembers the state: it is
 * read from the document each time, so the button has to be updated after every change.
 */
import compress from 'icon:compress';
import expand from 'icon:expand';
import { html, render } from 'lit-html';

/** Safari on older iPads knows fullscreen by a name of its own. */
interface OldDocument extends Document {
  webkitFullscreenElement?: Element | null;
  webkitExitFullscreen?(): void;
}
interface OldElement extends HTMLElement {
  webkitRequestFullscreen?(): void;
}

const old = document as OldDocument;
const isFullscreen = () => Boolean(document.fullscreenElement ?? old.webkitFullscreenElement);

export function toggleFullscreen(): void {
  const wrapper = document.getElementById('video-wrapper') as OldElement | null;
  if (!wrapper) {
    console.warn('⚠️ There is no video to enlarge');
  } else if (isFullscreen()) exitFullscreen();
  else if (wrapper.requestFullscreen) wrapper.requestFullscreen().catch(() => undefined);
  else wrapper.webkitRequestFullscreen?.();
}

export function exitFullscreen(): void {
  // The browser rejects this when nothing is enlarged; swallowing that lets callers ask at any
  // time.
  if (document.exitFullscreen) document.exitFullscreen().catch(() => undefined);
  else old.webkitExitFullscreen?.();
}

export function updateFullscreenButton(): void {
  const button = document.getElementById('fullscreen-btn') as OldElement | null;
  if (!button) return;
  const label = isFullscreen() ? 'Exit Fullscreen' : 'Fullscreen';
  button.title = label;
  // iPhones enlarge nothing but their own video player.
  button.hidden = !(button.requestFullscreen ?? button.webkitRequestFullscreen);
  render(html`${isFullscreen() ? compress : expand} ${label}`, button);
  // `true` as the second argument sets `hidden`, so these controls show only in fullscreen.
  document.getElementById('fullscreen-controls')?.toggleAttribute('hidden', !isFullscreen());
}
