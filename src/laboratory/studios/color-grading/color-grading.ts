/*
 * Shows a sample picture through a CSS filter that follows the sliders and a chosen look. A change
 * goes to applyGrade, which merges it into the shared state, derives the filter chain from grade
 * and look, and redraws. The comparison takes another path: it overwrites only the chain, and a
 * timer has it derived again. Mounting starts from the defaults, and stopping ends a comparison
 * that still shows.
 */
import eye from 'icon:eye';
import palette from 'icon:palette';
import rotateLeft from 'icon:rotate-left';
import { html } from 'lit-html';
import { type Grade, gradeChain, LOOKS, NEUTRAL_GRADE } from '../../../domain/studios/grade';
import { button, panel, slider, studio } from '../frame';
import { StudioScreen } from '../screen';
import { Timers } from '../timers';
import './color-grading.css';

const PERCENT = { min: 0, max: 200 };
const BALANCE = { min: -100, max: 100 };
const SLIDERS = [
  { name: 'brightness', label: 'Brightness', range: PERCENT },
  { name: 'contrast', label: 'Contrast', range: PERCENT },
  { name: 'saturation', label: 'Saturation', range: PERCENT },
  { name: 'temp', label: 'Temperature', range: BALANCE },
  { name: 'tint', label: 'Tint', range: BALANCE },
] satisfies { name: keyof Grade; label: string; range: object }[];

const COMPARE_MS = 2000;

/**
 * Copies the neutral grade on each call, because _cgUpdate writes into state.grade in place and
 * would otherwise change the shared constant.
 */
const defaults = () => ({ grade: { ...NEUTRAL_GRADE }, look: 'none', chain: 'none' });

const state = { ...defaults(), isComparing: false };
const screen = new StudioScreen();
const timers = new Timers();

function applyGrade(changes: Partial<typeof state> = {}): void {
  Object.assign(state, changes);
  state.chain = gradeChain(state.grade, state.look);
  screen.draw();
}

function _cgUpdate(): void {
  // Reads every slider, not just the moved one. The ids must match those that the view builds from
  // the same SLIDERS.
  for (const { name } of SLIDERS) state.grade[name] = Number(screen.value(`cg-${name}`));
  applyGrade();
}

const _cgLUT = (look: string): void => applyGrade({ look });
const endComparison = (): void => applyGrade({ isComparing: false });
const _cgReset = (): void => applyGrade(defaults());

function _cgToggleBefore(): void {
  // Goes past applyGrade, which would derive the chain at once and keep the graded picture in
  // view. Grade and look stay untouched, so endComparison can rebuild the chain from them.
  Object.assign(state, { chain: 'none', isComparing: true });
  screen.draw();
  timers.after(COMPARE_MS, endComparison);
}

const lookButton = ([key, { label, chain }]: [string, { label: string; chain: string }]) =>
  button(label, () => _cgLUT(key), {
    icon: html`<span class="mlab-cg-picture" .style=${`filter: ${chain || 'none'}`}></span>`,
    look: 'mlab-cg-lut-btn',
    pressed: key === state.look,
  });

const renderColorGradingSim = () =>
  studio(
    {
      name: 'mlab-cg',
      icon: palette,
      title: 'Color Grading Studio',
      subtitle: 'Change the mood of a picture with sliders and looks',
    },
    html`
      <div class="studio-columns">
        <div class="stack">
          <div class="studio-stage mlab-cg-preview">
            <div
              id="cg-image"
              class="mlab-cg-picture"
              role="img"
              aria-label="Sample picture"
              data-lut=${state.look}
              .style=${`filter: ${state.chain}`}
            ></div>
            <span class="mlab-cg-before" ?hidden=${!state.isComparing}>BEFORE</span>
          </div>
          ${button('Hold to Compare (Before)', _cgToggleBefore, { icon: eye })}
        </div>
        <div>
          ${SLIDERS.map(({ name, label, range }) =>
            slider({ id: `cg-${name}`, label, range, value: state.grade[name] }, _cgUpdate),
          )}
        </div>
      </div>
      ${panel('LUT Presets', html`<div class="mlab-cg-looks">${Object.entries(LOOKS).map(lookButton)}</div>`)}
      ${button('Reset All', _cgReset, { icon: rotateLeft })}
    `,
  );

export function mount(slot: HTMLElement): void {
  Object.assign(state, defaults());
  screen.open(slot, renderColorGradingSim);
}

export function stop(): void {
  timers.stop();
  // The timer that would end the comparison has just been stopped. As defaults() has no
  // isComparing, the BEFORE label would otherwise still show at the next mount.
  if (state.isComparing) endComparison();
}

export const handlers = { _cgUpdate, _cgLUT, _cgToggleBefore, _cgReset };
