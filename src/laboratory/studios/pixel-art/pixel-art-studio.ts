/*
 * Draws the pixel editor's page and turns pointer and keyboard input into calls on the editor
 * module, which holds the state, the tools and the stored project. Pointer positions become grid
 * cells, and arrow keys move a cursor cell; both ways end in `_pxApplyTool`. The templates cover
 * the buttons, lists and labels, but the pictures on the two canvases are painted separately by
 * `paintCanvases`. That is why mounting opens the screen first and paints last.
 */
import eraser from 'icon:eraser';
import bucket from 'icon:fill-drip';
import brush from 'icon:paintbrush';
import palette from 'icon:palette';
import { html } from 'lit-html';
import { clamp } from '../../../domain/basics/clamp';
import { lookUp } from '../../../domain/studios/checks';
import { FPS, GRID_SIZE, PALETTE } from '../../../domain/studios/pixel-art';
import { _pxTemplates } from '../../../domain/studios/pixel-templates';
import { followPointer, onArrows } from '../drag';
import { button, entriesOf, helpBox, panel, playAndStop, select, slider, studio } from '../frame';
import {
  _pxApplyTool,
  _pxState,
  bringBackEdits,
  handlers,
  markEdited,
  paintCanvases,
  screen,
  update,
} from './pixel-editor';
import './pixel-art-studio.css';

const TOOLS = [
  ['brush', 'Brush', brush],
  ['eraser', 'Eraser', eraser],
  ['fill', 'Fill', bucket],
] as const;

function _pxGetCell(
  canvas: HTMLElement,
  { clientX, clientY }: PointerEvent,
): { x: number; y: number } | null {
  // On a phone the canvas is shown smaller than it is.
  const { left, top, width, height } = canvas.getBoundingClientRect();
  // Works with the share of the shown size, so scaling does no harm: a quarter of the way across a
  // grid of 16 is cell 4, however wide the canvas appears.
  const x = Math.floor(((clientX - left) / width) * GRID_SIZE);
  const y = Math.floor(((clientY - top) / height) * GRID_SIZE);
  // The right and bottom edges give `GRID_SIZE` itself, which is no cell. A canvas without a size
  // leads to NaN or infinity, and so to null too.
  return x >= 0 && x < GRID_SIZE && y >= 0 && y < GRID_SIZE ? { x, y } : null;
}

function _pxMouseDown(press: PointerEvent): void {
  press.preventDefault();
  // Kept now, because the browser clears `currentTarget` once the event has been handled, and the
  // moves come later.
  const canvas = press.currentTarget as HTMLElement;
  let isDrawing = true;
  const drawAt = (event: PointerEvent) => {
    const cell = _pxGetCell(canvas, event);
    // A mouse that leaves the grid ends its stroke, even if it returns with the button still down.
    // A finger or pen goes on drawing when it comes back.
    if (!cell && event.pointerType === 'mouse') isDrawing = false;
    if (cell && isDrawing) _pxApplyTool(cell.x, cell.y);
  };
  const _pxMouseMove = (event: PointerEvent) => {
    // The browser reports one move a frame, which holds all those of a fast finger. One from a script holds none.
    const moves = event.getCoalescedEvents?.() ?? [];
    for (const move of moves.length ? moves : [event]) drawAt(move);
  };
  // Paints the pressed cell at once, so that a click without any move draws as well.
  drawAt(press);
  followPointer(press, { move: _pxMouseMove });
}

/**
 * The cursor stops at the edges instead of wrapping round: at column 0 the left arrow changes
 * nothing. `_pxApplyTool` relies on this, as it does not check the range.
 */
const moveCursor = onArrows((dx, dy) => {
  const { x, y } = _pxState.cursor;
  update({ cursor: { x: clamp(x + dx, 0, GRID_SIZE - 1), y: clamp(y + dy, 0, GRID_SIZE - 1) } });
});

/** The canvas tells a screen reader nothing of itself. */
function cursorCell(): string {
  const { cursor, frames, currentFrame, isPlaying } = _pxState;
  // During playback the frame changes with every tick, and the status text would change along with
  // it.
  if (isPlaying) return '';
  const color = frames[currentFrame][cursor.y][cursor.x];
  // Cells count from 0 but are read out from 1, so the starting cursor at 7, 7 is row 8, column 8.
  // A color outside the palette is given by its raw value.
  return `Row ${cursor.y + 1}, column ${cursor.x + 1}: ${color ? (lookUp(PALETTE, color) ?? color) : 'empty'}`;
}

function drawByKey(event: KeyboardEvent): void {
  moveCursor(event);
  if (event.key !== ' ' && event.key !== 'Enter') return;
  // Space would otherwise scroll the page.
  event.preventDefault();
  _pxApplyTool(_pxState.cursor.x, _pxState.cursor.y);
  // `_pxApplyTool` repaints just the canvases; this brings the cell's description up to date.
  screen.draw();
}

const tools = () =>
  TOOLS.map(([tool, name, icon]) =>
    button('', () => handlers._pxSetTool(tool), {
      id: `px-tool-${tool}`,
      icon,
      look: 'btn-icon mlab-pixel-tool',
      pressed: tool === _pxState.tool,
      title: name,
      name,
    }),
  );

/**
 * The palette's keys are the CSS colors themselves, the same strings that the frames store in
 * their cells.
 */
const _pxBuildPalette = () =>
  Object.entries(PALETTE).map(
    ([color, name]) => html`
      <button
        type="button"
        class="mlab-pixel-color ${color === _pxState.selectedColor ? 'active' : ''}"
        title=${name}
        aria-label=${name}
        aria-pressed=${color === _pxState.selectedColor}
        .style=${`background: ${color}`}
        @click=${({ target }: Event) => handlers._pxSelectColor(target, color)}
      ></button>
    `,
  );

const _pxRenderFrameList = () =>
  _pxState.frames.map((_, index) =>
    button(`${index + 1}`, () => handlers._pxSelectFrame(index), {
      look: 'btn-icon',
      pressed: index === _pxState.currentFrame,
      name: `Frame ${index + 1}`,
    }),
  );

/**
 * The canvas size is fixed text in the template, since setting a canvas's width or height wipes
 * its picture. The percentages in `translate` refer to the marker's own size, so column 7 moves it
 * by seven of its widths.
 */
const easel = () => html`
  <div class="mlab-pixel-easel">
    <canvas
      id="px-canvas"
      class="mlab-pixel-ground"
      width="320"
      height="320"
      tabindex="0"
      role="application"
      aria-label="Drawing canvas. Arrow keys move, Space draws."
      @pointerdown=${_pxMouseDown}
      @keydown=${drawByKey}
    ></canvas>
    <i .style=${`translate: ${_pxState.cursor.x * 100}% ${_pxState.cursor.y * 100}%`}></i>
    <span id="px-cell" class="visually-hidden" role="status">${cursorCell()}</span>
  </div>
  <div id="px-frame-list" class="row" role="group" aria-labelledby="px-frames-label">
    <span id="px-frames-label" class="label">Frames:</span>${_pxRenderFrameList()}
  </div>
  <div class="studio-buttons">
    ${button('+ Frame', handlers._pxAddFrame)} ${button('- Frame', handlers._pxDeleteFrame)}
    ${button('Copy', handlers._pxCopyFrame)}
  </div>
`;

/**
 * `_pxSetFps` does not mark the project as edited, because loading a project calls it too. The
 * slider therefore passes `markEdited` as well.
 */
const preview = () => html`
  <canvas id="px-preview" class="mlab-pixel-ground" width="128" height="128" role="img" aria-label="Preview of the frame"></canvas>
  ${slider({ id: 'px-fps', label: 'FPS: ', range: FPS, value: _pxState.fps }, handlers._pxSetFps, markEdited)}
  <div class="studio-buttons">${playAndStop('px', _pxState.isPlaying, handlers._pxPlay, handlers._pxStop)}</div>
`;

const renderPixelArtStudioSim = () =>
  studio(
    {
      name: 'mlab-pixel',
      icon: palette,
      title: 'Pixel Art Studio',
      subtitle: 'Draw pixel sprites and preview frame-by-frame animation',
    },
    html`
      <div class="mlab-pixel-toolbar">
        <div class="studio-buttons">${tools()}</div>
        <div id="px-palette" class="mlab-pixel-palette" role="group" aria-label="Palette">${_pxBuildPalette()}</div>
      </div>
      <div class="studio-columns">
        <div class="stack">${easel()}</div>
        <div class="stack">
          ${panel('Preview', preview())}
          ${select(
            {
              id: 'px-template',
              label: 'Templates:',
              entries: entriesOf({ '': 'Blank', ..._pxTemplates }),
              value: _pxState.template,
            },
            handlers._pxLoadTemplate,
          )}
          <div class="studio-pairs">
            ${button('Clear Frame', handlers._pxClearFrame)} ${button('Save Project', handlers._pxSaveProject)}
            ${button('Load Project', handlers._pxLoadProject)}
            ${button('Export PNG', handlers._pxExportPng, { look: 'studio-main' })}
          </div>
        </div>
      </div>
      ${helpBox('How to Draw', [
        'Click a color in the palette',
        'Click or drag on the canvas to draw',
        'Switch frames to create animation',
        'Click Play to preview the animation',
        'Use templates to start quickly',
      ])}
    `,
  );

/**
 * Resets just the template choice; the tool, color and cursor carry over from the last visit. The
 * canvases must be in the page before they can be painted, and `bringBackEdits` comes before the
 * painting so that its frames are the ones shown.
 */
function _pxInitStudio(slot: HTMLElement): void {
  _pxState.template = '';
  screen.open(slot, renderPixelArtStudioSim);
  bringBackEdits();
  paintCanvases();
}

export const stop = handlers._pxStop;

export { _pxInitStudio as mount, _pxState as state, handlers };
