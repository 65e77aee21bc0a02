/*
 * Builds the editor's media panel and properties panel as lit-html templates from what `sim` holds
 * at that moment. Chosen or dropped files go to `handleFileImport`, and button presses go to the
 * other handlers in `actions`. No state is kept here, so a change in `sim` shows only when the
 * panels are rendered again.
 */
import cloud from 'icon:cloud-arrow-up';
import film from 'icon:film';
import image from 'icon:image';
import music from 'icon:music';
import plus from 'icon:plus';
import warning from 'icon:triangle-exclamation';
import { html, nothing } from 'lit-html';
import { takeChosenFiles } from '../../../core/files/choose-file';
import { formatTime } from '../../../domain/basics/clock';
import type { EditorMedia } from '../../../domain/studios/editor-media';
import { button } from '../frame';
import {
  addClipToTimeline,
  handleFileImport,
  onAddFilter,
  onAddText,
  onAddTransition,
  onDeleteClip,
} from './actions';
import { isFileGone, isUnreadable } from './media-files';
import { clipName, selectedClip, sim } from './state';

/**
 * Starts each file without waiting for the one before. No list at all, as from a drop without
 * data, counts as an empty one.
 */
function importAll(files: Iterable<File> | undefined): void {
  for (const file of files ?? []) void handleFileImport(file);
}

const importChosen = (event: Event) => importAll(takeChosenFiles(event));

/**
 * Serves three events of the import zone: `dragover` marks it, `dragleave` and `drop` unmark it.
 */
function dragOverZone(event: DragEvent): void {
  // Without this the browser would refuse the drop, or open the dropped file in place of the page.
  event.preventDefault();
  // `currentTarget` is the zone even when the pointer is over its icon or text. The second
  // argument sets the class outright, since `dragover` repeats and a plain toggle would flicker.
  (event.currentTarget as HTMLElement).classList.toggle('dragover', event.type === 'dragover');
  if (event.type === 'drop') importAll(event.dataTransfer?.files);
}

/**
 * The order matters, as both can hold. After a reload, a video with width 0 is unreadable and also
 * without its file, and gets the first message; one with width 1920 is only missing. The empty
 * string means no problem, and callers test for it.
 */
const problemOf = (media: EditorMedia) =>
  isUnreadable(media) ? 'This file cannot be read.' : isFileGone(media.id, media.type) ? 'File missing' : '';

function mediaRow(media: EditorMedia) {
  const { id, name, type, duration, thumbnail } = media;
  const symbol = type === 'video' ? film : type === 'image' ? image : music;
  const problem = problemOf(media);
  // Only an unreadable item loses this button. One whose file is missing keeps it, because
  // importing the same file again gives the item its file back, and its clips with it.
  const add = html`
    <button type="button" class="symbol cc-round" aria-label="Add ${name} to the timeline" @click=${() => addClipToTimeline(id)}>
      ${plus}
    </button>
  `;
  return html`
    <div class="cc-media-item ${problem ? 'cc-gone' : ''}">
      <span class="cc-media-thumb">${thumbnail ? html`<img src=${thumbnail} alt="" />` : symbol}</span>
      <span class="cc-media-text">
        <b class="one-line" title=${name}>${name}</b>
        <span class="cc-hint">${type} · ${formatTime(duration)}</span>
        ${problem ? html`<span class="cc-problem">${warning} ${problem}</span>` : nothing}
      </span>
      ${isUnreadable(media) ? nothing : add}
    </div>
  `;
}

/** Yesterday's media have no files today. */
const usableFirst = () =>
  [...sim.media].sort((a, b) => Number(Boolean(problemOf(a))) - Number(Boolean(problemOf(b))));

/**
 * A screen reader announces an `alert` at once, but a `status` only when it is idle.
 */
const importLine = ({ name, hasFailed }: (typeof sim.imports)[number]) =>
  hasFailed
    ? html`<p class="cc-media-error" role="alert">Failed: ${name}</p>`
    : html`<p class="cc-media-loading cc-hint" role="status"><span class="spinner"></span> Importing ${name}...</p>`;

export const renderMediaPanel = () => html`
  <fieldset id="cc-media-panel" class="cc-panel" aria-label="Media" ?disabled=${sim.isExporting}>
    <h3>Media</h3>
    <label id="cc-import-zone" class="drop-zone" @dragover=${dragOverZone} @dragleave=${dragOverZone} @drop=${dragOverZone}>
      ${cloud}<b>Tap to import</b> <span class="cc-hint">Video, Image, or Audio</span>
      <input id="cc-file-input" type="file" accept="video/*,image/*,audio/*" multiple @change=${importChosen} />
    </label>
    <div id="cc-media-list" class="stack">
      ${sim.media.length ? usableFirst().map(mediaRow) : html`<p class="cc-hint">No media yet.<br />Import files to start.</p>`}
      ${sim.imports.map(importLine)}
    </div>
  </fieldset>
`;

function properties() {
  const clip = selectedClip();
  // An id can be selected without a clip in `sim.clips` that bears it, so the two cases get
  // different words.
  if (!clip)
    return html`<p class="cc-hint">${sim.selectedClipId ? 'Clip not found' : 'Select a clip to edit'}</p>`;
  return html`
    <h4>${clipName(clip)}</h4>
    <dl>
      <dt>Type</dt><dd>${clip.type}</dd>
      <dt>Duration</dt><dd>${formatTime(clip.duration)}</dd>
      <dt>Transition</dt><dd>${clip.transition}</dd>
      <dt>Filter</dt><dd>${clip.filter}</dd>
    </dl>
    ${clip.text ? html`<h4>Text: "${clip.text.content}"</h4>` : nothing}
    <div class="studio-pairs">
      ${button(clip.text ? 'Edit Text' : 'Add Text', onAddText)} ${button('Transition', onAddTransition)}
      ${button('Filter', onAddFilter)} ${button('Delete', onDeleteClip, { look: 'studio-stop' })}
    </div>
  `;
}

/**
 * Disabling the fieldset disables the buttons inside it, so they cannot change clips while the
 * timeline is being recorded.
 */
export const renderProperties = () => html`
  <fieldset id="cc-props-panel" class="cc-panel" aria-label="Properties" ?disabled=${sim.isExporting}>
    <h3>Properties</h3>
    <div id="cc-props-content" class="stack">${properties()}</div>
  </fieldset>
`;
