/*
 * Draws the karaoke studio from the session's state and passes what the student does to the
 * session's handlers. It keeps no state of its own: a handler changes the state, the session
 * redraws, and the whole template is built again. Several element ids are a contract with the
 * session, which finds the stage and the audio player and reads the style controls by them. The
 * exports at the end give the host what it needs to mount, stop and hand over the studio.
 */
import eye from 'icon:eye';
import floppy from 'icon:floppy-disk';
import folder from 'icon:folder-open';
import microphone from 'icon:microphone';
import pause from 'icon:pause';
import play from 'icon:play';
import stopIcon from 'icon:stop';
import stopwatch from 'icon:stopwatch';
import uploadIcon from 'icon:upload';
import { html, nothing } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { FONT_SIZE, wordsOf } from '../../../domain/studios/karaoke';
import { _karaokeSongs, UPLOADED_SONG } from '../../../domain/studios/karaoke-songs';
import { eventValue } from '../../../ui/elements';
import { button, type Entry, helpBox, options, panel, slider, studio } from '../frame';
import {
  _karaokeParseLyrics,
  _karaokeState,
  _karaokeStopAudio,
  handlers,
  markEdited,
  onUnplayableUpload,
  openSession,
  writeLyrics,
} from './karaoke-session';
import './karaoke-studio.css';

/**
 * The empty value is what listedSong holds when no built-in song is listed, as after switching to
 * the upload, so the list then shows this entry.
 */
const SONG_ENTRIES: Entry[] = [
  ['', '-- Choose an OPM folk song --'],
  ...Object.values(_karaokeSongs).map(({ id, title }): Entry => [id, title]),
];

const UPLOAD_ADVICE =
  'For best results, upload an MP3/WAV minus-one (instrumental) track. Built-in songs are simplified melodies for practice. Only upload audio you have permission to use.';

function lyricLine(line: string, index: number) {
  const { lit } = _karaokeState;
  const isSung = index === lit.line && lit.word >= 0;
  // Every line is made of words, so that it wraps in the same places when its turn comes.
  const word = (text: string, place: number) =>
    html`<span class=${isSung ? `mlab-karaoke-word ${place === lit.word ? 'active' : ''}` : ''}>${text}</span> `;
  return html`
    <p class="mlab-karaoke-line ${index === lit.line ? 'active' : ''}">
      ${wordsOf(line).map(word)}${isSung ? html`<i class="mlab-karaoke-ball"></i>` : nothing}
    </p>
  `;
}

/**
 * The active colour goes down as the custom property --sung, which the words inherit, so a colour
 * change needs no style on each word. The font size is stored without a unit and gets px here.
 */
function _karaokeUpdateLyricsDisplay(lines: string[]) {
  const { style, progress } = _karaokeState;
  // The session scrolls this element to the lit line, found by the id and the active class. Its
  // tabindex lets a keyboard user focus the stage and scroll it as well.
  return html`
    <div id="karaoke-stage" class="studio-stage stack" role="group" aria-label="Stage" tabindex="0" .style=${`background-color: ${style.bgColor}`}>
      <div id="karaoke-lyrics" .style=${`color: ${style.fontColor}; font-size: ${style.fontSize}px; --sung: ${style.activeColor}`}>
        ${lines.length ? lines.map(lyricLine) : 'Select a song to begin'}
      </div>
    </div>
    <div class="progress"><div id="karaoke-progress" .style=${`width: ${progress}%`}></div></div>
  `;
}

/**
 * The disabled flags keep the runs apart: Play is closed during a preview, and Sync Line is open
 * only in a timing run. Play clears canPreview and the last synced line sets it, so Preview can be
 * pressed while the music of a timing run still plays; it then stops that run. A preview leaves
 * canPreview alone, which keeps its own stop button usable.
 */
function controls() {
  const { currentSong, listedSong, isPlaying, isPreviewing, canPreview } = _karaokeState;
  return html`
    <div class="studio-columns">
      <select
        id="karaoke-song-select"
        class="input"
        aria-label="Song"
        @change=${(event: Event) => handlers._karaokeSelectSong(eventValue(event))}
      >${options(SONG_ENTRIES, listedSong)}</select>
      <div class="studio-pairs">
        ${button(isPlaying ? 'Playing...' : 'Play / Pause', handlers._karaokePlaySong, {
          id: 'karaoke-play-btn',
          icon: isPlaying ? pause : play,
          look: isPlaying ? 'studio-stop' : 'studio-go',
          active: isPlaying,
          disabled: !currentSong || isPreviewing,
        })}
        ${button('Sync Line', handlers._karaokeSyncLine, { id: 'karaoke-sync-btn', icon: stopwatch, look: 'studio-main', disabled: !isPlaying })}
      </div>
    </div>
    <div class="studio-columns">
      <div class="studio-pairs">
        ${button(isPreviewing ? 'Stop Preview' : 'Preview', handlers._karaokePlayPreview, {
          id: 'karaoke-preview-btn',
          icon: isPreviewing ? stopIcon : eye,
          look: isPreviewing ? 'studio-stop' : 'studio-main',
          disabled: !canPreview,
        })}
        ${button('Reset Sync', handlers._karaokeResetSync)}
      </div>
      <div class="studio-pairs">
        ${button('Save', handlers._karaokeSaveProject, { id: 'karaoke-save-btn', icon: floppy, title: 'Save to this browser' })}
        ${button('Load', handlers._karaokeLoadProject, { id: 'karaoke-load-btn', icon: folder, title: 'Load last saved project' })}
      </div>
    </div>
  `;
}

/**
 * `live` compares with the text now in the box rather than the last one drawn, so typing isn't
 * written back, while a chosen song or a loaded project replaces it. Text typed before a song is
 * chosen is kept, but the stage shows none of it until then.
 */
const lyricsBox = () => html`
  <textarea
    id="karaoke-lyrics-input"
    class="input"
    aria-label="Lyrics"
    rows="5"
    placeholder=${
      _karaokeState.currentSong === UPLOADED_SONG
        ? 'Paste the lyrics for your uploaded song here (one line per line of lyrics)...'
        : 'Song lyrics will appear here after you select a song...'
    }
    .value=${live(_karaokeState.lyrics)}
    @input=${(event: Event) => writeLyrics(eventValue(event))}
  ></textarea>
`;

/**
 * Each `input` redraws with the new style, and `change` marks the project as edited once the value
 * is settled. The handler reads all four controls by id whichever one moved, so these ids must
 * match the ones in the session.
 */
function styleOptions() {
  const { fontColor, activeColor, bgColor, fontSize } = _karaokeState.style;
  const color = (id: string, label: string, value: string) => html`
    <label class="mlab-karaoke-color">
      <input type="color" id=${id} .value=${value} @input=${handlers._karaokeUpdateStyle} @change=${markEdited} />${label}
    </label>
  `;
  return html`
    <div class="mlab-karaoke-colors">
      ${color('karaoke-font-color', 'Font Color', fontColor)}
      ${color('karaoke-active-color', 'Active Color', activeColor)}
      ${color('karaoke-bg-color', 'Background', bgColor)}
    </div>
    ${slider({ id: 'karaoke-font-size', label: 'Font Size', range: FONT_SIZE, value: fontSize }, handlers._karaokeUpdateStyle, markEdited)}
  `;
}

function _karaokeRenderTimeline(lines: string[]) {
  const { currentSong, lineTimestamps } = _karaokeState;
  const bars = lines.map((line, index) => {
    // Times are filled from the first line on, so their count tells which lines have one: 2 times
    // for 4 lines mark bars 1 and 2. When a song is timed again, the bars keep their marks,
    // because the old times stay until they are overwritten.
    const isSynced = index < lineTimestamps.length;
    return html`
      <span class="mlab-karaoke-tl-bar ${isSynced ? 'synced' : ''}" role="img" title=${line}
        aria-label="Line ${index + 1}: ${isSynced ? 'timed' : 'not timed yet'}">${index + 1}</span>
    `;
  });
  // Without a song the timeline stays empty; the hint is for a song whose text has no lines.
  const empty = currentSong ? html`<p class="mlab-karaoke-timeline-empty hint">No lyrics yet</p>` : nothing;
  return html`<div id="karaoke-timeline-bars">${bars.length ? bars : empty}</div>`;
}

function uploadProblem(): string | undefined {
  const { upload, currentSong } = _karaokeState;
  // Checked first and for any song, so a student learns that the file fails even before choosing
  // to use it.
  if (upload?.isBroken) return 'This file cannot be played.';
  // A saved project names its uploaded track, but doesn't hold it.
  if (currentSong === UPLOADED_SONG && !upload)
    return 'Audio files are not saved. Choose yours again, or there is no music.';
  return undefined;
}

function uploadBox() {
  const { upload } = _karaokeState;
  const problem = uploadProblem();
  // Stays undefined without an upload, so the note below can fall through from problem to loaded
  // message to general advice.
  const loaded = upload && `Loaded: ${upload.name}. Click "Use Uploaded Audio" to sync lyrics to this track.`;
  // The audio element is drawn even without an upload, only hidden, because the session looks it
  // up by id. `nothing` removes its src attribute; an empty src would fire an error event and end
  // up in onUnplayableUpload.
  return html`
    <input
      type="file"
      id="karaoke-audio-upload"
      accept="audio/*"
      aria-label="Minus-one audio file"
      @change=${({ target }: Event) => handlers._karaokeAudioUpload(target as HTMLInputElement)}
    />
    <p class="mlab-karaoke-upload-note ${problem ? 'notice danger' : 'hint'}" role="status">${problem ?? loaded ?? UPLOAD_ADVICE}</p>
    <audio id="karaoke-audio-player" controls src=${upload?.url ?? nothing} ?hidden=${!upload} @error=${onUnplayableUpload}></audio>
    ${button('Use Uploaded Audio', handlers._karaokeUseUploadedAudio, { id: 'karaoke-use-upload-btn', disabled: !upload || upload.isBroken })}
  `;
}

function renderKaraokeStudioSim() {
  // Parsed once for each draw and shared by stage and timeline, so a line has the same index in
  // both. During a run this happens about every 50 ms, so drawing must not change the state.
  const lines = _karaokeParseLyrics();
  return studio(
    {
      name: 'mlab-karaoke',
      icon: microphone,
      title: 'Karaoke Studio',
      subtitle: 'Create an OPM folk song karaoke lyric video',
    },
    html`
      ${_karaokeUpdateLyricsDisplay(lines)} ${controls()}
      <div class="studio-columns">${panel('Lyrics Editor', lyricsBox())} ${panel('Style Options', styleOptions())}</div>
      ${panel('Sync Timeline', _karaokeRenderTimeline(lines))}
      ${panel(html`${uploadIcon}Upload Real Minus-One Audio (Optional)`, uploadBox())}
      ${helpBox('How to Sync Lyrics (Create a Karaoke Video)', [
        html`<b>Select or upload</b> a minus-one song`,
        html`Click <b>Play</b> to start the music`,
        html`When each lyric line starts, click <b>Sync Line</b>`,
        html`Click <b>Preview</b> to see the bouncing ball highlight each word`,
        html`Use <b>Style Options</b> to change colors, background, and font size`,
        html`Click <b>Save</b> to keep your project, or <b>Load</b> to continue later`,
      ])}
    `,
  );
}

export const mount = (slot: HTMLElement): void => openSession(slot, renderKaraokeStudioSim);

/**
 * The state is the session's own object, and the host copies another user's work into it. It must
 * therefore be changed in place; a new object in the session would cut that link.
 */
export { _karaokeState as state, _karaokeStopAudio as stop, handlers };
