import {
  getGeminiKey,
  getGroqKey,
  getProvider,
  migrateGeminiKey,
  setGeminiKey,
  setGroqKey,
  setProvider,
} from '../../core/device/ai-keys';
import { publish } from '../../core/page';
import { isQuotaError, type QuotaHandlers } from '../../domain/ai';
import { closeGuideModal, closeQuotaModal, KEY_GUIDE, openWhenLoaded, QUOTA_DIALOG } from './dialogs';
import { syncKeyToPage, syncProviderToPage } from './sync-to-page';

/** Offers three ways on after a request ran out of quota. A second call replaces the first one's handlers. */
function handleQuotaExceeded(handlers?: QuotaHandlers | null): void {
  openWhenLoaded(
    QUOTA_DIALOG,
    () => import('./quota-exceeded'),
    ({ showQuotaDialog }) => showQuotaDialog(handlers ?? {}),
  );
}

/**
 * Walks the teacher through getting a Gemini key, or to the field where she corrects one that was refused. Only the latest
 * opening's callback gets the saved key.
 */
function openGuideModal(onSaved?: (key: string) => unknown, isRefused = false): void {
  openWhenLoaded(
    KEY_GUIDE,
    () => import('./key-guide'),
    ({ showKeyGuide }) => showKeyGuide(onSaved, isRefused),
  );
}

/** The teacher's AI keys and engine, with the two dialogs that every AI tool shares. */
export const SharedApiKey = {
  get: getGeminiKey,
  getGroqKey,
  setGroqKey,
  set: setGeminiKey,
  has: (): boolean => Boolean(getGeminiKey()),
  isQuotaError,
  getProvider,
  setProvider,
  syncKeyToPage,
  syncProviderToPage,
  handleQuotaExceeded,
  closeQuotaModal,
  openGuideModal,
  closeGuideModal,
  migrate: migrateGeminiKey,
};

declare module '../../core/page' {
  interface PageOperations {
    /** Only with the teacher's bundle, and on the generator pages that import it. */
    SharedApiKey?: typeof SharedApiKey;
  }
}

migrateGeminiKey();
publish({ SharedApiKey });
