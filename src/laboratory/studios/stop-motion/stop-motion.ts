/*
 * Lets a student build an animation from positions of one figure: move it, capture where it
 * stands, and play the captured frames back. Buttons, arrow keys and dragging all end in `place`,
 * which keeps the figure on the stage. Playback doesn't touch `charPos`; it points `shown` at one
 * frame after the other, and the stage draws that instead. The frames and the position are also
 * handed to `unsavedWork` for storing and bringing back.
 */
import arrowUp from 'icon:arrow-up';
import camera from 'icon:camera';
import play from 'icon:play';
import trash from 'icon:trash';
import { html, nothing } from 'lit-html';
import { STUDIO_KEYS } from '../../../core/device/studio-keys';
import { clamp } from '../../../domain/basics/clamp';
import { readList, readMap, readNumber } from '../../../domain/studios/checks';
import { followPointer, onArrows } from '../drag';
import { button, studio } from '../frame';
import { StudioScreen } from '../screen';
import { unsavedWork } from '../stored-project';
import { Timers } from '../timers';
import './stop-motion.css';

/** The figure's top left corner on the stage, in pixels. */
interface Position {
  x: number;
  y: number;
}

const FPS = 12;
const STEP = 10;
/**
 * Screen coordinates grow downwards, so up is the negative step.
 */
const ARROWS = [
  ['left', -STEP, 0],
  ['up', 0, -STEP],
  ['down', 0, STEP],
  ['right', STEP, 0],
] as const;

const _smState = {
  frames: [] as Position[],
  playing: false,
  charPos: { x: 50, y: 80 },
  /** the frame that playback shows in place of `charPos` */
  shown: undefined as Position | undefined,
  showsOnion: false,
};
const screen = new StudioScreen();
const update = screen.updaterOf(_smState);
const timers = new Timers();

function readPosition(value: unknown): Position {
  const { x, y } = readMap(value, 'frame');
  return { x: readNumber(x, 'frame', 0), y: readNumber(y, 'frame', 0) };
}
const unsaved = unsavedWork(STUDIO_KEYS.stopMotionFrames, {
  record: () => ({ frames: _smState.frames, charPos: _smState.charPos }),
  check(stored) {
    const { frames, charPos } = readMap(stored, 'animation');
    return { frames: readList(frames, 'list of frames', readPosition), charPos: readPosition(charPos) };
  },
  assign: update,
});

/**
 * The strip takes the stage as 280 by 140, so the corner stops 20 pixels short of the right and
 * bottom edges: from x = 255, a step to the right ends at 260. Clearing `shown` lets the new
 * position appear.
 */
const place = (x: number, y: number): void =>
  update({ charPos: { x: clamp(x, 0, 260), y: clamp(y, 0, 120) }, shown: undefined });

const _smMove = (dx: number, dy: number): void => place(_smState.charPos.x + dx, _smState.charPos.y + dy);

function _smEnableDrag(press: PointerEvent): void {
  if (_smState.playing) return;
  press.preventDefault();
  const { left, top } = screen.find('#sm-stage')!.getBoundingClientRect();
  // Puts the corner 15 pixels left of the pointer and 20 above it. With the stage's left edge at
  // 100, a pointer at 215 gives x = 100.
  followPointer(press, { move: ({ clientX, clientY }) => place(clientX - left - 15, clientY - top - 20) });
}

/**
 * Reads the box instead of flipping the flag, because the template doesn't write `checked`; the
 * box itself holds the truth.
 */
const _smToggleOnion = (): void =>
  update({ showsOnion: Boolean(screen.find<HTMLInputElement>('#sm-onion-toggle')?.checked) });

function _smCaptureFrame(): void {
  // A copy, so that two captures without a move are two objects. `tile` finds the playing frame by
  // identity, and would mark both tiles otherwise.
  _smState.frames.push({ ..._smState.charPos });
  unsaved.setEdited(true);
  screen.draw();
  screen.scrollToEnd('#sm-frames');
}

function _smDeleteFrame(): void {
  _smState.frames.pop();
  unsaved.setEdited(_smState.frames.length > 0);
  screen.draw();
}

function _smPlay(): void {
  if (_smState.playing || !_smState.frames.length) return;
  update({ playing: true });
  let next = 0;
  // A frame shows for 83 ms, 1000 / 12 rounded down. Three frames take three ticks; on the fourth
  // the index is past the end, `shown` becomes undefined and playback stops.
  timers.every(Math.floor(1000 / FPS), () => {
    _smState.shown = _smState.frames[next++];
    if (_smState.shown) screen.draw();
    else stop();
  });
}

const at = ({ x, y }: Position) => `left: ${x}px; top: ${y}px`;

function stage() {
  const { frames, charPos, shown, showsOnion } = _smState;
  // With no frames yet, `at(-1)` is undefined and no ghost is drawn.
  const onion = showsOnion && frames.at(-1);
  return html`
    <div class="studio-stage mlab-sm-set">
      <div id="sm-stage" class="mlab-sm-stage" role="img" aria-label="Stage with the character">
        ${onion ? html`<div id="sm-onion" class="mlab-sm-figure" .style=${at(onion)}></div>` : nothing}
        <div id="sm-character" class="mlab-sm-figure" .style=${at(shown ?? charPos)} @pointerdown=${_smEnableDrag}></div>
      </div>
    </div>
  `;
}

/**
 * Turns stage pixels into percent of the tile: x = 140 is 50%.
 */
const tile = (frame: Position, index: number) => html`
  <div class="mlab-sm-tile ${frame === _smState.shown ? 'active' : ''}" title="Frame ${index + 1}">
    <i .style=${`left: ${(frame.x / 280) * 100}%; top: ${(frame.y / 140) * 100}%`}></i><span>${index + 1}</span>
  </div>
`;

const arrowPad = () => html`
  <div class="mlab-sm-move" role="group" aria-labelledby="sm-move-label" @keydown=${onArrows((x, y) => _smMove(x * STEP, y * STEP))}>
    <span id="sm-move-label" class="label">Move character:</span>
    <div class="studio-buttons">
      ${ARROWS.map(([way, dx, dy]) =>
        button('', () => _smMove(dx, dy), { icon: arrowUp, look: `mlab-sm-${way}`, name: `Move ${way}` }),
      )}
    </div>
    <span class="hint">or drag the character on the stage</span>
  </div>
`;

function renderStopMotionSim() {
  const { frames, playing } = _smState;
  return studio(
    {
      name: 'mlab-sm',
      icon: camera,
      title: 'Stop Motion Studio',
      subtitle: 'Move a little, capture, and move again',
    },
    html`
      <div class="studio-columns">
        ${stage()}
        <div class="stack">
          ${arrowPad()}
          <div class="studio-buttons">
            ${button('Capture Frame', _smCaptureFrame, { icon: camera, look: 'studio-main mlab-sm-capture' })}
            ${button('Delete Last', _smDeleteFrame, { icon: trash })}
            ${button('Play', _smPlay, { icon: play, look: 'studio-go', active: playing })}
          </div>
        </div>
      </div>
      <div class="row apart">
        <label class="check"><input type="checkbox" id="sm-onion-toggle" @change=${_smToggleOnion} />Onion Skin</label>
        <p class="small" role="status">
          Frames: <b id="sm-frame-count">${frames.length}</b>
          | Duration: <b id="sm-duration">${(frames.length / FPS).toFixed(1)}s</b> at 12 fps
        </p>
      </div>
      <div id="sm-frames" class="row nowrap small mlab-sm-strip" role="group" aria-label="Captured frames" tabindex="0">
        ${frames.length ? frames.map(tile) : html`<p>Captured frames will appear here</p>`}
      </div>
    `,
  );
}

export function mount(slot: HTMLElement): void {
  // A newly drawn checkbox starts unticked, so the flag must start that way too.
  _smState.showsOnion = false;
  screen.open(slot, renderStopMotionSim);
  unsaved.bringBackEdits();
}

/**
 * Ends playback, also when it runs out of frames by itself; the frames and the figure's position
 * stay.
 */
export function stop(): void {
  timers.stop();
  update({ playing: false, shown: undefined });
}

export const handlers = { _smMove, _smToggleOnion, _smCaptureFrame, _smDeleteFrame, _smPlay };

export { _smState as state };
