import { AD_BLOCK } from '../../core/settings';

export interface AdBlockList {
  /** fragments of the addresses of ad scripts */
  scripts?: string[];
  /** classes of ad containers */
  classes?: string[];
  /** the class of the display network's slots, which is also the name of its command queue */
  slot?: string;
  /** the id of the interstitial container */
  interstitial?: string;
}

let watcher: MutationObserver | undefined;

/** Removes and blocks advertising until the page is loaded again. */
export function blockAds(
  { scripts = [], classes = [], slot, interstitial }: AdBlockList = JSON.parse(AD_BLOCK),
): void {
  const containers = ['ad-container', ...classes];
  function block(node: Node): void {
    if (!(node instanceof HTMLElement)) return;
    const isAdScript = node instanceof HTMLScriptElement && scripts.some(part => node.src.includes(part));
    if (isAdScript || (slot && node.classList.contains(slot))) node.remove();
    else if (node.id === interstitial || containers.some(name => node.classList.contains(name))) {
      node.style.display = 'none';
    }
  }

  // The watcher sees only the added element itself; each refresh also finds what came inside one.
  document.querySelectorAll('script, [class], [id]').forEach(block);
  if (watcher) return;
  watcher = new MutationObserver(changes =>
    changes.forEach(({ addedNodes }) => void addedNodes.forEach(block)),
  );
  watcher.observe(document.documentElement, { childList: true, subtree: true });
  if (slot)
    Reflect.defineProperty(window, slot, { value: { push() {} }, writable: false, configurable: false });
  console.log('🚫 Ads disabled by admin');
}
