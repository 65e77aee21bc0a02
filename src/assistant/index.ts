import './keys';
import { publish } from '../core/page';
import type { ChatOperations } from './chat';
import * as launcher from './launcher';
import { assistant } from './state';
import { isOnDashboard } from './visibility';

const START_AFTER_MS = 400;

const launchable = Object.assign(assistant, { ...launcher, isOnDashboard });

/** The teacher's assistant. The chat adds its operations when the button is first pressed. */
export const OvranaAI: typeof launchable & Partial<ChatOperations> = launchable;

declare module '../core/page' {
  interface PageOperations {
    OvranaAI?: typeof OvranaAI;
  }
}

publish({ OvranaAI });

/** Adds the floating button once the page has settled. */
export function startAssistant(): void {
  setTimeout(() => OvranaAI.init(), START_AFTER_MS);
}
