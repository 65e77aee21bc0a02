import { ImportError, retryImport } from '../../core/retry-import';
import { hideDialog } from '../../ui/dialogs/dialog';

export const QUOTA_DIALOG = 'gemini-quota-exceeded-modal';
export const KEY_GUIDE = 'gemini-key-guide-modal';

/** By dialog id: the latest call to open it, while its code is being fetched. Closing the dialog cancels the call. */
const pending = new Map<string, object>();

export function openWhenLoaded<T>(id: string, load: () => Promise<T>, open: (module: T) => void): void {
  const opening = {};
  pending.set(id, opening);
  retryImport(load).then(
    module => pending.get(id) === opening && open(module),
    error => {
      // The import notice has told the teacher already.
      if (!(error instanceof ImportError)) throw error;
    },
  );
}

function close(id: string): void {
  pending.delete(id);
  const dialog = document.getElementById(id);
  if (dialog?.classList.contains('active')) hideDialog(dialog);
}

export const closeQuotaModal = (): void => close(QUOTA_DIALOG);
export const closeGuideModal = (): void => close(KEY_GUIDE);
