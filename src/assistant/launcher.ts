import { wrap } from '../core/page';
import { ImportError, retryImport } from '../core/retry-import';
import { createFloatingButton, floatingButton } from './floating-button';
import { assistant } from './state';
import { isOnDashboard } from './visibility';

const POLL_MS = 1500;

let chat: typeof import('./chat') | undefined;

/** The first opening fetches the chat. */
export async function open(): Promise<void> {
  if (!floatingButton() || !isOnDashboard()) return;
  try {
    chat ??= await retryImport(() => import('./chat'));
  } catch (error) {
    // The import notice has told the teacher, and the next press tries again.
    if (error instanceof ImportError) return;
    throw error;
  }
  // The teacher may have logged out meanwhile.
  if (!isOnDashboard()) return;
  chat.startChat();
  chat.openPanel();
}

export const close = (): void => chat?.closePanel();

export const toggle = async (): Promise<void> => (assistant.isOpen ? close() : open());

export function syncVisibility(): void {
  const button = floatingButton();
  if (!button) return;
  const isShown = isOnDashboard();
  button.style.setProperty('display', isShown ? 'flex' : 'none', 'important');
  if (!isShown && assistant.isOpen) close();
}

function hookPageChanges(): void {
  wrap('showPage', (next, ...args) => {
    const result = next(...args);
    syncVisibility();
    return result;
  });
  addEventListener('hashchange', syncVisibility);
}

/** The poll notices what no event tells: a lock, or a logout in another tab. */
function observeDashboard(): void {
  const dashboard = document.getElementById('teacher-dashboard-page');
  if (dashboard)
    new MutationObserver(syncVisibility).observe(dashboard, { attributeFilter: ['class', 'style'] });
  const poll = setInterval(() => (floatingButton() ? syncVisibility() : clearInterval(poll)), POLL_MS);
}

export function init(): void {
  if (floatingButton()) return;
  createFloatingButton(toggle);
  hookPageChanges();
  observeDashboard();
  syncVisibility();
  console.log('🤖 Ovrana Online AI Assistant 3.0 initialized');
}
