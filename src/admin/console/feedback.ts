/*
 * Shows the console's messages in a single toast strip and switches its loader on and off.
 */
import { byId } from '../../ui/elements';
import type { ToastType } from '../../ui/messages';

const TOAST_MS = 3000;

let toastTimer: ReturnType<typeof setTimeout> | undefined;

export function toast(message: string, type: ToastType = 'success'): void {
  const strip = byId('toast');
  strip.textContent = message;
  strip.className = `toast toast-${type} show`;
  // Otherwise the timer of an earlier toast would hide this one before its three seconds are over.
  clearTimeout(toastTimer);
  toastTimer = setTimeout(() => strip.classList.remove('show'), TOAST_MS);
}

export const showLoading = (): void => byId('loader').classList.remove('hidden');
export const hideLoading = (): void => byId('loader').classList.add('hidden');
