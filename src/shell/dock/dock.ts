import { focusHeading } from '../../ui/focus-heading';
import { watchAttempt } from '../attempt';

/** About as long as a finger needs from aiming to lifting. */
const ARRIVAL_MS = 500;

function createDock(): HTMLElement {
  const dock = document.createElement('div');
  dock.id = 'ovr-dock';
  dock.className = 'dock no-print';
  watchAttempt(isOnScreen => dock.toggleAttribute('hidden', isOnScreen));
  let height = 0;
  const keepRoom = () => {
    // Setting the property restyles the whole page.
    if (dock.offsetHeight === height) return;
    height = dock.offsetHeight;
    document.documentElement.style.setProperty('--dock-height', `${height}px`);
  };
  // The room can bring a scroll bar, which narrows the dock: within the observer's own call that is an error.
  new ResizeObserver(() => requestAnimationFrame(keepRoom)).observe(dock);
  return document.body.appendChild(dock);
}

/**
 * The bottom edge of the window, where bar, banners and notices stack, the newest on top. The page keeps
 * `--dock-height` free, and whatever else is fixed to that edge stands so much higher.
 */
export function addToDock(element: HTMLElement): void {
  (document.getElementById('ovr-dock') ?? createDock()).prepend(element);
  // On the portal it comes seconds after the page. A press already aimed at what it now covers must reach
  // that, and not answer the cookie banner or leave the page.
  element.style.pointerEvents = 'none';
  setTimeout(() => element.style.removeProperty('pointer-events'), ARRIVAL_MS);
}

/** The focus would go with it, so it moves to the page's heading. */
export function removeFromDock(element: HTMLElement): void {
  if (element.contains(document.activeElement)) {
    focusHeading(document.querySelector('.page.active') ?? document.body);
  }
  element.remove();
}
