/*
 * Builds the video editor's page from the shared `sim` as lit-html templates. The templates read
 * the state and hand clicks and input to the actions and the playback, which change it; a new
 * drawing then shows the result. The seek bar is the exception: `setupSeekBar` attaches its
 * handlers by hand, so it has to run once the view is on the page.
 */
import compress from 'icon:compress';
import downloadIcon from 'icon:download';
import expand from 'icon:expand';
import film from 'icon:film';
import pause from 'icon:pause';
import play from 'icon:play';
import scissors from 'icon:scissors';
import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { formatTime } from '../../../domain/basics/clock';
import { eventValue } from '../../../ui/elements';
import { followPointer, onArrows } from '../drag';
import { button } from '../frame';
import {
  onFullscreenChange,
  onLoadProject,
  onNewProject,
  onRename,
  onSaveProject,
  toggleFullscreen,
} from './actions';
import { exportVideo } from './export-video';
import { isFileGone } from './media-files';
import { renderMediaPanel, renderProperties } from './panels';
import { onSeek, playSim } from './playback';
import { HEIGHT, screen, sim, WIDTH } from './state';
import { renderTimeline } from './timeline';
import './video-editor.css';

const KEY_SEEK_S = 0.5;
/** iPhones enlarge nothing but their own video player. */
const canEnlarge = 'requestFullscreen' in document.body || 'webkitRequestFullscreen' in document.body;
const spinner = html`<span class="spinner"></span>`;

export function setupSeekBar(): void {
  // Does nothing while the bar is not on the page. The handlers are set as properties, so a second
  // call replaces them instead of adding more.
  const bar = screen.find('#cc-seek');
  if (!bar) return;
  // Measured anew for each event, since the page may have scrolled or changed its size. On a bar
  // that starts at 100 and is 400 pixels wide, a press at 200 in a film of 20 seconds seeks to 5.
  // A pointer dragged past either end gives a time outside the film.
  const seek = ({ clientX }: PointerEvent) => {
    const { left, width } = bar.getBoundingClientRect();
    onSeek(((clientX - left) / width) * sim.duration);
  };
  bar.onpointerdown = press => {
    // Taken before the press itself seeks, or there would be no old place to return to.
    const before = sim.playhead;
    seek(press);
    // A swipe that begins here scrolls the page.
    followPointer(press, { move: seek, end: release => release || onSeek(before) });
  };
  // The x direction counts forward and y backward: (1, 0) adds half a second and (0, 1) takes it
  // away.
  bar.onkeydown = onArrows((x, y) => onSeek(sim.playhead + (x - y) * KEY_SEEK_S));
}

/**
 * The name is bound as a property that lit-html writes only when the project's name differs from
 * the last one drawn, so a redraw does not wipe out half-typed letters. `change` fires when the
 * entry is finished, so a rename is stored once and not for each letter.
 */
function topBar() {
  const { projectName, isExporting, isFullscreen } = sim;
  return html`
    <div class="row cc-topbar">
      <label class="row nowrap cc-title">
        ${scissors}
        <input
          id="cc-name"
          class="input"
          aria-label="Project name"
          .value=${projectName}
          ?disabled=${isExporting}
          @change=${(event: Event) => onRename(eventValue(event))}
        />
      </label>
      <div class="studio-buttons">
        ${button('New', onNewProject, { disabled: isExporting })} ${button('Save', onSaveProject, { disabled: isExporting })}
        ${button('Load', onLoadProject, { disabled: isExporting })}
      </div>
      <div class="studio-buttons">
        ${button(isExporting ? 'Exporting...' : 'Export', exportVideo, {
          icon: isExporting ? spinner : downloadIcon,
          look: 'studio-main cc-export-btn',
          disabled: isExporting,
        })}
        ${canEnlarge ? button(isFullscreen ? 'Exit' : 'Fullscreen', toggleFullscreen, { id: 'cc-fs-btn', icon: isFullscreen ? compress : expand }) : nothing}
      </div>
    </div>
  `;
}

function notices() {
  // A condition that does not hold leaves a falsy entry, which is filtered out below.
  const texts = [
    sim.clips.some(({ mediaId, type }) => isFileGone(mediaId, type)) &&
      'Files are not kept after a reload. Import the same ones again, and their clips are back.',
    sim.isReplaced &&
      'Another tab has stored a project too. Your next change here replaces it; Load opens it instead.',
    sim.isUnsaved && 'This browser could not store the project. It is kept until you close the page.',
  ];
  // The entry itself is the key, so old messages keep their paragraphs and a screen reader
  // announces just the new ones, even when a text repeats. Both regions stay on the page while
  // empty, because a live region has to exist before its content changes.
  return html`
    <div id="cc-news" class="visually-hidden" role="log" aria-label="What was done">
      ${repeat(
        sim.news,
        entry => entry,
        ({ text }) => html`<p>${text}</p>`,
      )}
    </div>
    <div role="status">${texts.filter(Boolean).map(text => html`<p class="cc-notice">${text}</p>`)}</div>
  `;
}

function preview() {
  const { duration, isPlaying, isExporting } = sim;
  // A cut may have left the playhead behind the end.
  const playhead = Math.min(sim.playhead, duration);
  // An empty project has a duration of 0, and the division would give NaN. At 5 of 20 seconds the
  // bar is filled to 25 percent.
  const percent = duration ? (playhead / duration) * 100 : 0;
  // The canvas size is bound to constants, which lit-html writes once. Writing it at each redraw
  // would clear the picture and undo the half size that the compositor sets for filtered playback.
  return html`
    <div id="cc-preview">
      <div class="cc-monitor">
        <canvas id="cc-canvas" width=${WIDTH} height=${HEIGHT} role="img" aria-label="Preview of the video"></canvas>
        <p id="cc-empty-overlay" class="stack centred cc-hint" ?hidden=${sim.clips.length > 0}>
          ${film}Import a video or image to start editing
        </p>
      </div>
      <div class="row nowrap cc-transport">
        <button type="button" id="cc-play-btn" class="symbol cc-round" aria-label=${isPlaying ? 'Pause' : 'Play'} ?disabled=${isExporting} @click=${playSim}>
          ${isPlaying ? pause : play}
        </button>
        <span id="cc-time">${formatTime(playhead)} / ${formatTime(duration)}</span>
        <div
          id="cc-seek"
          role="slider"
          tabindex="0"
          aria-label="Playhead"
          aria-valuemin="0"
          aria-valuemax=${duration.toFixed(1)}
          aria-valuenow=${playhead.toFixed(1)}
          aria-valuetext=${formatTime(playhead)}
        >
          <i id="cc-seek-fill" .style=${`width: ${percent}%`}></i>
          <i id="cc-seek-handle" .style=${`left: ${percent}%`}></i>
        </div>
      </div>
    </div>
  `;
}

/**
 * Both event names are heard, because browsers with the prefixed methods report the change under
 * the prefixed name.
 */
export const editorView = () => html`
  <div id="cc-editor" class="studio card" @fullscreenchange=${onFullscreenChange} @webkitfullscreenchange=${onFullscreenChange}>
    ${topBar()} ${notices()}
    <div id="cc-body">${preview()} ${renderTimeline()} ${renderMediaPanel()} ${renderProperties()}</div>
  </div>
`;
