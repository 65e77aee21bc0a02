import { html, render } from 'lit-html';
import { retryImport } from '../../core/retry-import';
import { messageOf } from '../../domain/basics/errors';
import type { SimulationId } from '../../domain/laboratory/content';
import { addToFacade } from '../facade';
import { importFailureLine, loadingLine } from '../loading-line';
import { studioOwner } from '../state';

/** What a studio's file exports. */
export interface Studio {
  /** Draws the studio with `render(…, slot)`. No other template writes into the slot. */
  mount(slot: HTMLElement): void | Promise<void>;
  /** Ends every sound, timer and listener, and leaves the studio usable. Also called when nothing runs. */
  stop?(): void;
  /** They join `MAPEH_LAB` when the studio arrives. */
  handlers: object;
  /** What the student makes, where it outlives the screen. The host changes it when another person comes. */
  state?: object;
}

const NOT_LOADED = 'Simulation engine not loaded. Check your connection and try again.';

const STUDIOS: Partial<Record<SimulationId, () => Promise<Studio>>> = {
  capcut: () => import('./video-editor/video-editor'),
  'news-studio': () => import('./news/news-studio'),
  'podcast-studio': () => import('./podcast/podcast-studio'),
  'stop-motion': () => import('./stop-motion/stop-motion'),
  'live-stream': () => import('./live-stream/live-stream'),
  'color-grading': () => import('./color-grading/color-grading'),
  'karaoke-studio': () => import('./karaoke/karaoke-studio'),
  'chiptune-composer': () => import('./chiptune/chiptune-composer'),
  'sfx-studio': () => import('./sound-effects/sfx-studio'),
  'pixel-art-studio': () => import('./pixel-art/pixel-art-studio'),
  'visual-novel-maker': () => import('./visual-novel/visual-novel-maker'),
};

let mounted: Studio | undefined;

/** Whose work a studio's `state` holds at present, and that of its other users. */
interface StudioUsers {
  owner: string;
  initialState: object;
  stateByOwner: Map<string, object>;
}
const usersByStudio = new Map<SimulationId, StudioUsers>();

/** Pupils share phones, and the page lives on between them: everybody finds her own work, also what is not saved. */
function bringWorkOf(owner: string, simulation: SimulationId, { state }: Studio): void {
  if (!state) return;
  const users = usersByStudio.get(simulation) ?? {
    owner,
    initialState: structuredClone(state),
    stateByOwner: new Map(),
  };
  usersByStudio.set(simulation, users);
  if (users.owner === owner) return;
  users.stateByOwner.set(users.owner, { ...state });
  Object.assign(state, users.stateByOwner.get(owner) ?? structuredClone(users.initialState));
  users.owner = owner;
}

/** Stops the mounted studio, and lets it keep what is not saved. Fetches nothing. */
export function cleanupSimulations(): void {
  mounted?.stop?.();
  document.dispatchEvent(new Event('studio-left'));
}

// Tabs, dashboard sections and `showPage` hide the laboratory without telling it. It then has no boxes; a width
// of 0 alone may be a window that is being resized.
const outOfSight = new ResizeObserver(([{ target }]) => {
  if (!target.getClientRects().length) cleanupSimulations();
});

const notice = (text: string) => html`<p class="mlab-sim-notfound notice warn" role="status">${text}</p>`;

const startFailure = (error: unknown) => html`
  <div class="card stack" role="alert">
    <p>Failed to initialize simulation: ${messageOf(error)}</p>
    <button class="btn" type="button" @click=${() => location.reload()}>Reload Page</button>
  </div>
`;

/** Fetches a studio and mounts it in its empty slot, unless the step has been left meanwhile. */
export async function mountGenericSimulation(simulation: SimulationId, slot: HTMLElement): Promise<void> {
  cleanupSimulations();
  outOfSight.disconnect();
  const load = STUDIOS[simulation];
  render(load ? loadingLine('Loading simulation...') : notice('Simulation not available yet.'), slot);
  if (!load) return;
  const studio = await retryImport(load, { silent: true }).catch(error => {
    console.error('❌ Sim load failed:', error);
    const retry = () => mountGenericSimulation(simulation, slot);
    if (slot.isConnected) render(importFailureLine(error, NOT_LOADED, retry), slot);
  });
  if (!studio) return;
  addToFacade(studio.handlers);
  if (!slot.isConnected) return;
  bringWorkOf(studioOwner(), simulation, studio);
  mounted = studio;
  outOfSight.observe(slot);
  try {
    await studio.mount(slot);
  } catch (error) {
    console.error('❌ Sim init failed:', error);
    render(startFailure(error), slot);
  }
}
