/*
 * Runs a step sequencer whose single state object feeds both the rendered grid and the audio
 * scheduler. Edits change that state, and while playing, a repeated look-ahead reads the grid from
 * it and queues the coming steps on the audio clock. The tempo and grid also pass through the
 * project store, which tracks unsaved edits. Mounting opens the screen before it restores edits or
 * falls back to a preset; stopping ends playback before the audio is closed.
 */
import floppy from 'icon:floppy-disk';
import folder from 'icon:folder-open';
import gamepad from 'icon:gamepad';
import trash from 'icon:trash';
import { html } from 'lit-html';
import { STUDIO_KEYS } from '../../../core/device/studio-keys';
import { clamp } from '../../../domain/basics/clamp';
import { lookUp, snap } from '../../../domain/studios/checks';
import {
  _chipPresets,
  fullGrid,
  readChiptuneProject,
  SILENT,
  STEPS,
  stepSeconds,
  TEMPO,
  TRACKS,
} from '../../../domain/studios/chiptune';
import { onArrows } from '../drag';
import { button, entriesOf, helpBox, playAndStop, select, slider, studio } from '../frame';
import { StudioScreen } from '../screen';
import { lookAhead, Speaker } from '../sound';
import { storedProject } from '../stored-project';
import { Timers } from '../timers';
import { _chipPlayStep } from './chip-voices';
import './chiptune-composer.css';

/**
 * Steps are queued this many seconds early, so a timer that fires a little late doesn't delay the
 * sound.
 */
const LOOK_AHEAD_S = 0.2;

/**
 * Each track of the grid holds one row number per step, or SILENT, so a track sounds at most one
 * note at a time.
 */
const _chipState = {
  isPlaying: false,
  tempo: 120,
  /** the step that is scheduled next */
  step: 0,
  currentTrack: 0,
  preset: 'platformer',
  grid: fullGrid(),
  /** the one cell that Tab stops at; the arrow keys lead to the others */
  cursor: { row: 0, col: 0 },
};
const screen = new StudioScreen();
const update = screen.updaterOf(_chipState);
const timers = new Timers();
const _chipAudioCtx = new Speaker();
const stored = storedProject(STUDIO_KEYS.chiptuneProject, {
  record: () => ({ tempo: _chipState.tempo, grid: _chipState.grid }),
  check: readChiptuneProject,
  // A field absent from the stored record keeps its present value.
  assign: ({ tempo = _chipState.tempo, grid = _chipState.grid }) => update({ tempo, grid }),
  saved: 'Chiptune composition saved!',
  loaded: 'Chiptune composition loaded!',
  missing: 'No saved chiptune found.',
});
const { save: _chipSave, load: _chipLoad } = stored;
const markEdited = () => stored.setEdited(true);

function _chipScheduleLoop(ctx: AudioContext): void {
  const stepLength = stepSeconds(_chipState.tempo);
  // The short lead keeps the first step from being scheduled in the past.
  let nextNoteTime = ctx.currentTime + 0.05;
  lookAhead(timers, () => {
    let { step } = _chipState;
    // Start times grow by whole step lengths rather than from the moment the timer fires, so its
    // jitter doesn't reach the rhythm. With steps of 0.125 s and a loop started at 10 s, the first
    // pass queues 10.05 and 10.175; 10.3 lies beyond the limit of 10.2 and waits for a later pass.
    for (; nextNoteTime < ctx.currentTime + LOOK_AHEAD_S; nextNoteTime += stepLength) {
      _chipPlayStep(ctx, _chipState.grid, step, nextNoteTime);
      step = (step + 1) % STEPS;
    }
    // The state is updated once per pass, however many steps were queued, and not at all when none
    // were.
    if (step !== _chipState.step) update({ step });
  });
}

function _chipPlay(): void {
  // A second call while playing would run another loop on top of the first and double the notes.
  if (_chipState.isPlaying) return;
  const ctx = _chipAudioCtx.open(timers, stop);
  update({ isPlaying: true, step: 0 });
  _chipScheduleLoop(ctx);
}

/**
 * The step stays where it was; the next play starts again from 0.
 */
function _chipStop(): void {
  timers.stop();
  update({ isPlaying: false });
}

/**
 * A click on the sounding row silences the step, and a click on another row moves the note there:
 * if a step holds 2, row 2 makes it SILENT and row 5 makes it 5. The grid is changed in place, so
 * the update only has to carry the cursor.
 */
function _chipToggleCell(track: number, row: number, col: number): void {
  const steps = _chipState.grid[track];
  steps[col] = steps[col] === row ? SILENT : row;
  stored.setEdited(true);
  update({ cursor: { row, col } });
}

/**
 * Text that isn't a number selects track 0, and indexes out of range go to the nearest track. The
 * cursor returns to the first cell because its old row may not exist in the new track, which would
 * leave Tab no cell to stop at.
 */
function _chipSetTrack(value: string | number): void {
  update({ currentTrack: clamp(Number(value) || 0, 0, TRACKS.length - 1), cursor: { row: 0, col: 0 } });
}

function _chipSetTempo(value: string | number): void {
  update({ tempo: snap(Number(value) || 0, TEMPO) });
}

function _chipLoadPreset(name: string): void {
  const preset = lookUp(_chipPresets, name);
  if (!preset) return;
  // The preset's name is taken over only if the project was opened; otherwise the state keeps the
  // earlier name.
  const isOpened = stored.open({ tempo: preset.tempo, grid: fullGrid(preset.grid) });
  update(isOpened ? { preset: name } : {});
}

function _chipClear(): void {
  // This comes first so that a refusal leaves the grid and the edit mark untouched.
  if (!stored.mayReplace()) return;
  stored.setEdited(true);
  stored.beginAnother();
  update({ grid: fullGrid() });
}

/**
 * The cursor stops at the edges instead of wrapping: a step right from the last column stays
 * there.
 */
function moveCursor(x: number, y: number): void {
  const { cursor, currentTrack } = _chipState;
  const row = clamp(cursor.row + y, 0, TRACKS[currentTrack].notes.length - 1);
  update({ cursor: { row, col: clamp(cursor.col + x, 0, STEPS - 1) } });
  // Focus must follow the update, as the cell is found by the tabindex that rendering gives to the
  // cursor's position.
  screen.find('.mlab-chip-cell[tabindex="0"]')?.focus();
}

/**
 * Builds one row of the current track, with a button per step. A cell is active when the step's
 * stored row equals this one, and columns 0, 4, 8 and so on are marked as beats. The highlighted
 * column is the step due to be queued next, so it runs slightly ahead of what is heard.
 */
function noteRow(note: string, row: number) {
  const { grid, currentTrack: track, step, cursor } = _chipState;
  const cells = grid[track].map(
    (sounding, col) => html`
      <button
        type="button"
        class="mlab-chip-cell ${sounding === row ? 'active' : ''} ${col % 4 ? '' : 'beat'} ${col === step ? 'playing' : ''}"
        data-track=${track}
        data-row=${row}
        data-col=${col}
        tabindex=${row === cursor.row && col === cursor.col ? 0 : -1}
        aria-label="${note}, step ${col + 1}"
        aria-pressed=${sounding === row}
        @click=${() => _chipToggleCell(track, row, col)}
      ></button>
    `,
  );
  return html`<span class="mlab-chip-note">${note}</span>${cells}`;
}

/** A phone shows half of the grid, so the steps can't be counted from its edge. */
const STEP_NUMBERS = html`
  <span class="mlab-chip-note"></span>
  ${Array.from({ length: STEPS }, (_, col) => html`<span class="mlab-chip-number" aria-hidden="true">${col + 1}</span>`)}
`;

function _chipRenderGrid() {
  const { label, notes } = TRACKS[_chipState.currentTrack];
  return html`
    <div id="chip-grid-wrap" class="studio-stage">
      <div class="mlab-chip-scroller">
        <div class="mlab-chip-grid" role="group" aria-label=${label} @keydown=${onArrows(moveCursor)}>
          ${STEP_NUMBERS} ${notes.map(noteRow)}
        </div>
      </div>
      <p class="mlab-chip-counter">Step: <b id="chip-step">${_chipState.step + 1}</b> / ${STEPS}</p>
    </div>
  `;
}

/**
 * Builds the whole view from the state. Track indexes become strings for the select, and its
 * handler turns them back into numbers.
 */
function renderChiptuneComposerSim() {
  const { isPlaying, tempo, preset, currentTrack } = _chipState;
  return studio(
    {
      name: 'mlab-chip-composer',
      icon: gamepad,
      title: 'Chiptune Composer',
      subtitle: 'Create 8-bit game music with square, triangle, sawtooth, and noise tracks',
    },
    html`
      <div class="studio-columns">
        <div class="studio-buttons">${playAndStop('chip', isPlaying, _chipPlay, _chipStop)}</div>
        <div class="studio-buttons">
          ${button('Save', _chipSave, { icon: floppy })} ${button('Load', _chipLoad, { icon: folder })}
          ${button('Clear', _chipClear, { icon: trash })}
        </div>
      </div>
      <div class="mlab-chip-settings">
        ${slider({ id: 'chip-tempo', label: 'Tempo', range: TEMPO, value: tempo, shown: `${tempo} BPM` }, _chipSetTempo, markEdited)}
        ${select({ id: 'chip-preset', label: 'Mood Preset', entries: entriesOf(_chipPresets), value: preset }, _chipLoadPreset)}
        ${select(
          {
            id: 'chip-track-select',
            label: 'Track',
            entries: TRACKS.map(({ label }, index) => [String(index), label]),
            value: String(currentTrack),
          },
          _chipSetTrack,
        )}
      </div>
      ${_chipRenderGrid()}
      ${helpBox('How to Compose', [
        'Select a track (Melody, Bass, Harmony, or Drums)',
        'Click cells in the grid to turn notes on/off',
        'Click Play to hear your loop',
        'Adjust Tempo to change speed',
        'Use Mood Presets to start with a complete example',
        'Click Save to store your work in this browser',
      ])}
    `,
  );
}

export function mount(slot: HTMLElement): void {
  screen.open(slot, renderChiptuneComposerSim);
  stored.bringBackEdits();
  // The default preset is loaded only when no edits were brought back, since it would replace
  // them.
  if (!stored.isEdited()) _chipLoadPreset('platformer');
}

/**
 * The loop is stopped first so that no further step is scheduled on a closed context. This is also
 * handed to the speaker when playback opens it.
 */
export function stop(): void {
  _chipStop();
  _chipAudioCtx.close();
}

export const handlers = {
  _chipPlay,
  _chipStop,
  _chipToggleCell,
  _chipSetTrack,
  _chipLoadPreset,
  _chipSetTempo,
  _chipSave,
  _chipLoad,
  _chipClear,
};

export { _chipState as state };
