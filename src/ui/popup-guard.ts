/*
 * Replaces `window.open` and watches the body for added iframes, with one address check shared by
 * both. An empty host list leaves the page as it is; otherwise the body must exist when this is
 * called.
 */
import { BLOCKED_DOMAINS } from '../core/settings';

/** Keeps ad scripts from opening, or framing, an address that names one of the blocked hosts anywhere. */
export function guardAgainstAdRedirects(hosts = BLOCKED_DOMAINS): void {
  const blocked = hosts.split(/[\s,]+/).filter(Boolean);
  if (!blocked.length) return;
  const isBlockedUrl = (address: string | URL) => {
    try {
      // Resolving first lets a relative address be compared in full: "/go?to=other.example/path"
      // contains "other.example/path" and is blocked.
      const { href } = new URL(address, location.href);
      return blocked.some(host => href.includes(host));
    } catch {
      // What does not parse counts as not blocked and goes on to the browser.
      return false;
    }
  };

  // Taken before the replacement, or the new function would call itself.
  const open = window.open.bind(window);
  window.open = (address, ...rest) => {
    if (!address || !isBlockedUrl(address)) return open(address, ...rest);
    console.warn('Blocked popup to malicious domain:', address);
    return null;
  };

  new MutationObserver(changes => {
    for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
      if (!(node instanceof HTMLIFrameElement) || !node.src || !isBlockedUrl(node.src)) continue;
      console.warn('Removing malicious iframe:', node.src);
      node.remove();
    }
  }).observe(document.body, { childList: true, subtree: true });
}
