/*
 * Designs a synthesised game sound: the form edits one effect, a canvas previews its wave, and a
 * list of kept sounds lives in localStorage. A change in the form reads the controls together,
 * passes them through `readSoundEffect` into `current`, redraws the form from it and then paints
 * the canvas. Sounds that the store refused wait in memory behind the stored ones, and the two
 * lists are shown and numbered as one. The stored list is read again before and after a save,
 * since other tabs can change it.
 */
import play from 'icon:play';
import loudspeaker from 'icon:volume-high';
import { html, nothing } from 'lit-html';
import { removeKey } from '../../../core/device/browser-storage';
import { STUDIO_KEYS } from '../../../core/device/studio-keys';
import { lookUp } from '../../../domain/studios/checks';
import {
  _sfxPresets,
  DURATION,
  NOISE,
  PITCH,
  previewLevel,
  readSavedSounds,
  readSoundEffect,
  type SoundEffect,
  WAVEFORMS,
} from '../../../domain/studios/sound-effects';
import { askBeforeLeaving } from '../../../ui/ask-before-leaving';
import { button, entriesOf, helpBox, panel, select, slider, studio } from '../frame';
import { StudioScreen } from '../screen';
import { Speaker } from '../sound';
import { StoredText } from '../stored-text';
import { Timers } from '../timers';
import { playEffect } from './sfx-voice';
import './sfx-studio.css';

/**
 * Also the canvas's own size in the template, so one unit of the drawing is one canvas pixel.
 */
const WIDTH = 300;
const HEIGHT = 150;

const _sfxState = {
  current: readSoundEffect(_sfxPresets.jump),
  /** as the store has them */
  saved: [] as SoundEffect[],
  /** those that the store refused; they follow the others */
  unsaved: [] as SoundEffect[],
  /** the store refused the last save */
  isUnsaved: false,
  /** the stored list can't be read, so nobody knows whether it is empty */
  isDamaged: false,
};
const screen = new StudioScreen();
const timers = new Timers();
const _sfxAudioCtx = new Speaker();
const store = new StoredText(STUDIO_KEYS.savedSounds);

const allSounds = () => [..._sfxState.saved, ..._sfxState.unsaved];

function _sfxDrawWaveform(effect: SoundEffect): void {
  const ctx = screen.find<HTMLCanvasElement>('#sfx-wave-canvas')?.getContext('2d');
  if (!ctx) return;
  ctx.clearRect(0, 0, WIDTH, HEIGHT);
  Object.assign(ctx, { strokeStyle: '#22c55e', lineWidth: 2, lineJoin: 'round' });
  // Without a new path, `stroke` would paint the earlier waves again. The first `lineTo` of an
  // empty path just sets the starting point.
  ctx.beginPath();
  // A level of 1 lands at 75 - 60 = 15 and a level of -1 at 135, which leaves a margin above and
  // below.
  for (let x = 0; x <= WIDTH; x++) ctx.lineTo(x, HEIGHT / 2 - previewLevel(effect, x / WIDTH) * 0.4 * HEIGHT);
  ctx.stroke();
}

function showEffect(values: object): void {
  _sfxState.current = readSoundEffect(values);
  screen.draw();
  _sfxDrawWaveform(_sfxState.current);
}

function _sfxLoadPreset(type: string): void {
  const preset = lookUp(_sfxPresets, type);
  if (preset) showEffect({ ...preset, type });
}

/**
 * Raw strings, or an empty one where the control isn't found; `showEffect` has them turned into a
 * `SoundEffect`.
 */
const _sfxReadValues = () => ({
  type: screen.value('sfx-type'),
  waveform: screen.value('sfx-waveform'),
  startPitch: screen.value('sfx-start-pitch'),
  endPitch: screen.value('sfx-end-pitch'),
  duration: screen.value('sfx-duration'),
  noise: screen.value('sfx-noise'),
});

const _sfxUpdate = (): void => showEffect(_sfxReadValues());

function _sfxPlay(): void {
  // One press after the other asks once.
  timers.stop();
  // If the audio clock stands still, the speaker calls `stop`, which closes the context; the next
  // press then opens a fresh one.
  playEffect(_sfxAudioCtx.open(timers, stop), _sfxState.current);
}

/**
 * The index counts through both lists: with 3 stored and 2 refused sounds, index 3 is the first
 * refused one. The sound also replaces what the form holds.
 */
function _sfxPlaySaved(index: number): void {
  const sound = allSounds()[index];
  if (!sound) return;
  showEffect(sound);
  _sfxPlay();
}

function _sfxLoadSaved(): void {
  const text = store.read();
  // Reset first, so that a failure below leaves an empty list and not the previous one. No stored
  // text counts as an empty list, not as damage.
  Object.assign(_sfxState, { saved: [], isDamaged: false });
  try {
    if (text) _sfxState.saved = readSavedSounds(JSON.parse(text));
  } catch {
    _sfxState.isDamaged = true;
  }
}

function _sfxSaveCurrent(): void {
  // Another tab may have added to the list.
  _sfxLoadSaved();
  const sounds = [...allSounds(), _sfxState.current];
  try {
    store.write(JSON.stringify(sounds));
    _sfxState.isUnsaved = false;
  } catch {
    _sfxState.isUnsaved = true;
  }
  // Rereading shows what the store took. With 3 stored, 2 waiting and 1 new there are 6: after a
  // successful write 6 come back and nothing is left over; after a refused one the 3 old ones do,
  // and the last 3 wait for the next save. This relies on `allSounds` putting the stored ones
  // first.
  _sfxLoadSaved();
  _sfxState.unsaved = sounds.slice(_sfxState.saved.length);
  screen.draw();
  screen.scrollToEnd('#sfx-saved-list');
}

/** The button stands beside the one that saves. */
function _sfxClearSaved(): void {
  if (allSounds().length && !confirm('Delete all your saved sounds?')) return;
  removeKey('localStorage', STUDIO_KEYS.savedSounds);
  _sfxLoadSaved();
  Object.assign(_sfxState, { unsaved: [], isUnsaved: false });
  screen.draw();
}

// Browsers send this event to the other tabs, not to the one that wrote. `unsaved` stays as it is,
// and a studio that was not opened yet draws nothing.
addEventListener('storage', () => {
  if (!store.hasChanged()) return;
  _sfxLoadSaved();
  screen.draw();
});
askBeforeLeaving(() => _sfxState.isUnsaved);

function form() {
  const { type, waveform, startPitch, endPitch, duration, noise } = _sfxState.current;
  return html`
    <div class="stack">
      ${select({ id: 'sfx-type', label: 'Sound Type', entries: entriesOf(_sfxPresets), value: type }, _sfxLoadPreset)}
      ${select({ id: 'sfx-waveform', label: 'Waveform', entries: entriesOf(WAVEFORMS), value: waveform }, _sfxUpdate)}
      <div>
        ${slider({ id: 'sfx-start-pitch', label: 'Start Pitch', range: PITCH, value: startPitch, shown: `${startPitch} Hz` }, _sfxUpdate)}
        ${slider({ id: 'sfx-end-pitch', label: 'End Pitch', range: PITCH, value: endPitch, shown: `${endPitch} Hz` }, _sfxUpdate)}
        ${slider({ id: 'sfx-duration', label: 'Duration', range: DURATION, value: duration, shown: `${duration} s` }, _sfxUpdate)}
        ${slider({ id: 'sfx-noise', label: 'Noise Amount', range: NOISE, value: noise, shown: `${Math.round(noise * 100)}%` }, _sfxUpdate)}
      </div>
    </div>
  `;
}

const savedLine = ({ type, waveform, startPitch }: SoundEffect, index: number) => html`
  <div class="row apart nowrap small mlab-sfx-saved-item">
    <span>${index + 1}. ${type} (${waveform}, ${startPitch}Hz)</span>
    ${button('', () => _sfxPlaySaved(index), { icon: play, look: 'btn-icon btn-quiet', name: `Play sound ${index + 1}` })}
  </div>
`;

function _sfxRenderSaved() {
  const { isDamaged, isUnsaved } = _sfxState;
  const sounds = allSounds();
  const empty = isDamaged ? nothing : html`<p class="mlab-sfx-empty hint">No saved sounds yet</p>`;
  const problem = isUnsaved
    ? 'This browser could not store the list. It is kept until you close the page.'
    : isDamaged && 'The stored sounds could not be read.';
  return html`
    <div id="sfx-saved-list" class="mlab-sfx-saved">${sounds.length ? sounds.map(savedLine) : empty}</div>
    ${problem ? html`<p class="notice warn small" role="status">${problem}</p>` : nothing}
    <div class="studio-buttons">
      ${button('Save Current Sound', _sfxSaveCurrent)} ${button('Clear Saved', _sfxClearSaved)}
    </div>
  `;
}

const renderSFXStudioSim = () =>
  studio(
    {
      name: 'mlab-sfx',
      icon: loudspeaker,
      title: 'SFX Studio',
      subtitle: 'Design game sound effects with synthesis',
    },
    html`
      <div class="studio-columns">
        ${form()}
        <div class="stack">
          <figure class="studio-stage mlab-sfx-scope">
            <canvas id="sfx-wave-canvas" width=${WIDTH} height=${HEIGHT}></canvas>
            <figcaption>Waveform Preview</figcaption>
          </figure>
          ${button('Test Sound', _sfxPlay, { id: 'sfx-play-btn', icon: play, look: 'studio-go' })}
          ${panel('Saved Sounds', _sfxRenderSaved())}
        </div>
      </div>
      ${helpBox('How to Design SFX', [
        'Select a Sound Type to load a starting preset',
        'Change Waveform, Pitch, Duration, and Noise',
        'Click Test Sound to hear it',
        'Watch the waveform preview update',
        'Click Save Current Sound when you are happy with it',
      ])}
    `,
  );

/**
 * The list is read first because `open` already draws it; the preset comes last because its wave
 * needs the canvas that `open` puts on the page.
 */
export function mount(slot: HTMLElement): void {
  _sfxLoadSaved();
  screen.open(slot, renderSFXStudioSim);
  _sfxLoadPreset('jump');
}

export function stop(): void {
  timers.stop();
  _sfxAudioCtx.close();
}

export const handlers = {
  _sfxLoadPreset,
  _sfxUpdate,
  _sfxPlay,
  _sfxSaveCurrent,
  _sfxPlaySaved,
  _sfxClearSaved,
};

export { _sfxState as state };
