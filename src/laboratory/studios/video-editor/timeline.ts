/*
 * Turns the shared `sim` state into the markup of the timeline, and turns clicks, drags, drops and
 * arrow keys on it into calls of the imported actions. A drag here changes no more than a tile's
 * inline style; the clip list itself is changed by the action called at the end. A mouse reorders
 * through the browser's drag and drop and a finger through followPointer, and both paths meet in
 * onMoveClip with an old and a new index. An export locks the strip twice: the fieldset disables
 * the buttons, and startDrag refuses the presses.
 */
import font from 'icon:font';
import transition from 'icon:left-right';
import music from 'icon:music';
import scissors from 'icon:scissors';
import sliders from 'icon:sliders';
import trash from 'icon:trash';
import warning from 'icon:triangle-exclamation';
import xmark from 'icon:xmark';
import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { formatTime } from '../../../domain/basics/clock';
import { clipAt, type EditorClip, type TrimSide } from '../../../domain/studios/clips';
import { followPointer, keepStill, onArrows, onHold, TAP_PX } from '../drag';
import { button } from '../frame';
import {
  deleteAudio,
  edgeOf,
  nudgeEdge,
  onAddFilter,
  onAddText,
  onAddTransition,
  onClipClick,
  onDeleteClip,
  onMoveClip,
  onSplitClip,
  onTrimStart,
  trimLimit,
} from './actions';
import { isFileGone } from './media-files';
import { clipName, mediaOf, screen, selectedClip, sim } from './state';

/**
 * The color belongs to the place and not to the clip, so a moved clip changes color. The eighth
 * clip has index 7, and 7 % 7 gives the first color again.
 */
const CLIP_COLORS = ['#7c3aed', '#0891b2', '#db2777', '#ea580c', '#059669', '#b45309', '#1d4ed8'];
/**
 * Seconds that one arrow key press moves an edge of a clip.
 */
const KEY_TRIM_S = 0.1;

/** A clip that was just added is selected too, and a swipe along the new clips would cut it. */
const isInHand = ({ id }: EditorClip) => id === sim.selectedClipId && id === sim.touchedClipId;

/** A swipe along the clips scrolls. A finger drags the clip that it has selected, and others after resting on them. */
function startDrag(press: PointerEvent, clip: EditorClip, drag: (element: HTMLElement) => void): void {
  // Read at once, because currentTarget is null again by the time a hold has lasted long enough.
  const element = press.currentTarget as HTMLElement;
  // The trim handles are divs, which a disabled fieldset does not disable, so an export must be
  // guarded here too.
  if (sim.isExporting) return;
  if (press.pointerType === 'mouse' || isInHand(clip)) drag(element);
  else
    onHold(press, element, () => {
      // The clip becomes the selected one before its drag begins.
      onClipClick(clip.id);
      drag(element);
    });
}

function dropClip(event: DragEvent, to: number): void {
  event.preventDefault();
  const from = event.dataTransfer?.getData('text/plain') ?? '';
  // Any text can be dropped here. Without the test, an empty string would become 0 and move the
  // first clip.
  if (/^\d+$/.test(from)) onMoveClip(Number(from), to);
}

/**
 * Lets the tile follow the finger by style alone, and works out the new index when the finger is
 * lifted.
 */
function dragClip(press: PointerEvent, body: HTMLElement, from: number): void {
  const tile = body.parentElement!;
  const tiles = [...tile.parentElement!.children];
  const drag = {
    move({ clientX }: PointerEvent) {
      // Small movements count as a tap until the tile has once moved. After that it also follows
      // back close to where it started.
      if (Math.abs(clientX - press.clientX) < TAP_PX && !tile.style.translate) return;
      Object.assign(tile.style, { translate: `${clientX - press.clientX}px -6px`, zIndex: 2 });
    },
    end(release?: PointerEvent) {
      // The translate doubles as the mark that a drag took place, so it is read before it is
      // cleared.
      const wasDragged = Boolean(tile.style.translate);
      // Must come before the measuring below, or the dragged tile would be counted where the
      // finger holds it and not at its own place.
      Object.assign(tile.style, { translate: '', zIndex: '' });
      if (!release || !wasDragged) return;
      // With tiles starting at 0, 100 and 200, a release at 250 has passed three, which gives
      // index 2. A release left of them all passes none, and the index stays 0.
      const passed = tiles.filter(other => other.getBoundingClientRect().left <= release.clientX).length;
      onMoveClip(from, Math.max(0, passed - 1));
    },
  };
  followPointer(press, drag, body);
}

/** A mouse has the browser's own drag, which a phone would start after a long press and so end ours. */
function onBodyPress(press: PointerEvent, clip: EditorClip, index: number): void {
  const body = press.currentTarget as HTMLElement;
  // The template holds draggable as fixed text that lit-html does not write again, so the value
  // set here lasts until the next press.
  body.draggable = press.pointerType === 'mouse';
  if (!body.draggable) startDrag(press, clip, () => dragClip(press, body, index));
}

function moveClipByKey({ id }: EditorClip, from: number, by: number): void {
  // Selecting comes first, because the focus below finds the moved tile by its `selected` class.
  onClipClick(id);
  onMoveClip(from, from + by);
  // An element that is moved loses the focus.
  screen.find('.cc-clip.selected .cc-clip-body')?.focus();
}

/**
 * The edge of a clip as a slider: a press starts a trim, and both pairs of arrow keys are joined
 * into one step along the time.
 */
const trimHandle = (clip: EditorClip, side: TrimSide) => html`
  <div
    class="cc-trim cc-trim-${side}"
    role="slider"
    tabindex="0"
    aria-label="${side === 'left' ? 'Start' : 'End'} of ${clipName(clip)}"
    aria-valuemin="0"
    aria-valuemax=${trimLimit(clip).toFixed(1)}
    aria-valuenow=${edgeOf(clip, side).toFixed(1)}
    @pointerdown=${(press: PointerEvent) => startDrag(press, clip, handle => onTrimStart(press, clip.id, side, handle))}
    @keydown=${onArrows((x, y) => nudgeEdge(clip, side, (x - y) * KEY_TRIM_S))}
  ></div>
`;

function clipTile(clip: EditorClip, index: number, playing: ReturnType<typeof clipAt>) {
  const isSelected = clip.id === sim.selectedClipId;
  const isGone = isFileGone(clip.mediaId, clip.type);
  const thumbnail = mediaOf(clip)?.thumbnail;
  // A 5 s clip in a 20 s film takes 25% of the track. A film of length 0 would divide by zero, so
  // its clip takes the full width.
  const share = sim.duration ? clip.duration / sim.duration : 1;
  // Binding `.style` replaces the whole inline style, but lit-html does so only when the string
  // differs from the last one. The translate of a running drag thus survives a redraw with the
  // same width and color.
  return html`
    <div
      class="cc-clip ${isSelected ? 'selected' : ''} ${isInHand(clip) ? 'cc-in-hand' : ''} ${isGone ? 'cc-gone' : ''}"
      .style=${`width: ${share * 100}%; background-color: ${CLIP_COLORS[index % CLIP_COLORS.length]}`}
      @click=${() => onClipClick(clip.id)}
      @dragover=${(event: DragEvent) => event.preventDefault()}
      @drop=${(event: DragEvent) => dropClip(event, index)}
    >
      ${thumbnail ? html`<img src=${thumbnail} alt="" />` : nothing}
      <span class="cc-clip-label">
        <b class="one-line">${isGone ? warning : nothing}${clipName(clip).slice(0, 12)}</b>${formatTime(clip.duration)}
      </span>
      <span class="cc-clip-badges">
        ${clip.filter !== 'none' ? sliders : nothing} ${clip.transition !== 'none' ? transition : nothing}
        ${clip.text ? font : nothing}
      </span>
      ${trimHandle(clip, 'left')}
      <button
        type="button"
        class="cc-clip-body"
        draggable="true"
        aria-label="Clip ${index + 1}: ${clipName(clip)}${isGone ? ', file missing' : ''}. Arrow keys move it."
        aria-pressed=${isSelected}
        @dragstart=${(event: DragEvent) => event.dataTransfer?.setData('text/plain', String(index))}
        @pointerdown=${(press: PointerEvent) => onBodyPress(press, clip, index)}
        @keydown=${onArrows(x => moveClipByKey(clip, index, x))}
      ></button>
      ${trimHandle(clip, 'right')}
      ${
        playing?.clip === clip
          ? html`<i class="cc-playhead" .style=${`left: ${(playing.localTime / clip.duration) * 100}%`}></i>`
          : nothing
      }
    </div>
  `;
}

function track() {
  if (!sim.clips.length) return html`<p class="cc-hint">Import media and tap + to add clips here</p>`;
  // Looked up once for the whole track. Each tile then compares its clip by identity to learn
  // whether the playhead stands in it.
  const playing = clipAt(sim.clips, sim.playhead);
  // The id as key makes a reorder move the existing elements, so an element that is held or
  // focused goes on belonging to its clip.
  return repeat(
    sim.clips,
    ({ id }) => id,
    (clip, index) => clipTile(clip, index, playing),
  );
}

function audioLane() {
  if (!sim.audioTracks.length) return html`<span class="cc-hint">${music} No audio tracks</span>`;
  return repeat(
    sim.audioTracks,
    ({ id }) => id,
    ({ id, name }) => html`
      <span class="row nowrap cc-audio-chip">
        ${music}${name.slice(0, 20)}
        ${button('', () => deleteAudio(id), { icon: xmark, look: 'btn-icon', name: `Delete ${name}` })}
      </span>
    `,
  );
}

/**
 * Describes the selected clip, or the whole film when none is selected.
 */
function updateInfo(): string {
  const clip = selectedClip();
  return clip
    ? `${clipName(clip)} · ${formatTime(clip.duration)}`
    : `${sim.clips.length} clips · ${formatTime(sim.duration)}`;
}

export const renderTimeline = () => html`
  <fieldset class="cc-timeline" aria-label="Timeline" ?disabled=${sim.isExporting}>
    <div class="row cc-tools">
      ${button('Split', onSplitClip, { icon: scissors })} ${button('Delete', onDeleteClip, { icon: trash })}
      ${button('Text', onAddText, { icon: font })} ${button('Transition', onAddTransition, { icon: transition })}
      ${button('Filter', onAddFilter, { icon: sliders })}
      <span id="cc-tl-info" class="cc-hint one-line">${updateInfo()}</span>
    </div>
    <div id="cc-tl-track" @touchmove=${keepStill}>${track()}</div>
    <div id="cc-tl-audio" class="row">${audioLane()}</div>
  </fieldset>
`;
