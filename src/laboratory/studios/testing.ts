/*
 * Prepares tests of the studios and plays the pupil's part in them. Importing it registers two
 * hooks, which empty the storage, answer the browser's dialogs and take the studios down again. A
 * test then mounts a studio with `openStudio` and works on it through the helpers, which search
 * the page anew at each call.
 */
import { find, findAll } from '../../testing/screen';
import '../../ui/styles/tokens.css';
import '../../ui/styles/base.css';
import '../../ui/styles/blocks.css';
import { afterEach, beforeEach, vi } from 'vitest';
import type { SimulationId } from '../../domain/laboratory/content';
import { showScreen } from '../../testing/screen';
import { state } from '../state';
import { cleanupSimulations, mountGenericSimulation } from '.';

/** What the studio said in message dialogs during this test. */
export const said: string[] = [];

beforeEach(() => {
  said.length = 0;
  localStorage.clear();
  vi.spyOn(window, 'alert').mockImplementation(message => void said.push(message));
  vi.spyOn(window, 'confirm').mockReturnValue(true);
});

afterEach(() => {
  // Runs while a test's fake clock is still in place, so that timers set on that clock are also
  // cleared on it.
  cleanupSimulations();
  vi.useRealTimers();
  vi.restoreAllMocks();
  state.labAccess = null;
});

/** Another pupil takes the phone, without a reload of the page. */
export function enterAs(student_lrn: string): void {
  Object.assign(state, { labAccess: { lab_code_id: 1, student_lrn, topic_id: 'av-capcut' } });
}

export const textOf = (selector: string): string => find(selector).textContent!.replace(/\s+/g, ' ').trim();

export async function openStudio(simulation: SimulationId): Promise<void> {
  showScreen('<div id="slot"></div>');
  await mountGenericSimulation(simulation, find('#slot'));
}

export function buttonNamed(name: string): HTMLButtonElement {
  // An `aria-label` takes the place of the text, and the first exact match wins.
  const found = findAll('button').find(button => (button.ariaLabel ?? button.textContent!.trim()) === name);
  if (!found) throw new Error(`There is no button "${name}"`);
  return found as HTMLButtonElement;
}

export function press(...names: string[]): void {
  // Looked up one at a time, since one click may draw the button that the next name means.
  for (const name of names) buttonNamed(name).click();
}

export function enter(selector: string, value: string | number): void {
  find(selector).value = String(value);
  for (const type of ['input', 'change']) find(selector).dispatchEvent(new Event(type, { bubbles: true }));
}

/** Presses at the first point, moves through the others and releases; points count from the element's corner. */
export function drag(element: HTMLElement, points: [x: number, y: number][], pointerType = 'touch'): void {
  const { left, top } = element.getBoundingClientRect();
  const send = (type: string, [x, y]: number[]) =>
    element.dispatchEvent(new PointerEvent(type, { clientX: left + x, clientY: top + y, pointerType }));
  // Index 0 presses. A single point gives a press and a release without a move; an empty list
  // fails at the release.
  points.forEach((point, index) => void send(index ? 'pointermove' : 'pointerdown', point));
  send('pointerup', points.at(-1)!);
}

export function pixelOf(source: CanvasImageSource, x: number, y: number): number[] {
  // The source is shifted so that the wanted pixel lands on the only one here.
  const ctx = new OffscreenCanvas(1, 1).getContext('2d')!;
  ctx.drawImage(source, -x, -y);
  return [...ctx.getImageData(0, 0, 1, 1).data];
}

/** A WAV file of silence. */
export function silence(seconds: number): File {
  // Two seconds make 16,000 samples of 2 bytes: 32,000 bytes of data, and 32,036 in the first size
  // field.
  const samples = 8000 * seconds;
  const numbers = (...values: number[]) => new Uint32Array(values);
  const format = numbers(16, 0x10001, 8000, 16_000, 0x100002);
  const parts = ['RIFF', numbers(36 + 2 * samples), 'WAVEfmt ', format, 'data', numbers(2 * samples)];
  return new File([...parts, new Int16Array(samples)], 'minus-one.wav', { type: 'audio/wav' });
}
