import { download } from '../../core/files/download';
import { importWriter, OfflineError } from '../../core/files/import-writer';
import { importFailure, retryImport } from '../../core/retry-import';
import { withTimeout } from '../../core/with-timeout';
import { messageOf } from '../../domain/basics/errors';
import { weeklyFileName } from '../../domain/documents/weekly-plan';
import { byId } from '../../ui/elements';
import { busyButton } from '../../ui/waiting/submit-button';
import { matrixRows } from './rows';
import { keepPlanDetails, planDetails, state } from './state';

const loadWordFile = () => import('./word-file');

/** The plan lives in this page only. Once a new release has taken the writer away, only a reload would bring it back. */
export function fetchWordWriter(): void {
  retryImport(loadWordFile, { silent: true }).catch(() => {});
}

async function ensureDocx(): ReturnType<typeof loadWordFile> {
  // The retries outlast the time limit, so a refused fetch has to be told from a slow one here.
  let message = 'Library load timed out.';
  const attempt = () =>
    loadWordFile().catch(error => {
      message = 'Failed to load docx library. Check your internet connection or adblocker.';
      throw error;
    });
  try {
    return await withTimeout(10_000, importWriter(attempt, { silent: true }));
  } catch (cause) {
    if (cause instanceof OfflineError) throw cause;
    throw new Error(importFailure(cause, message), { cause });
  }
}

export async function exportToWord(): Promise<void> {
  const { generatedData } = state;
  if (!generatedData || state.isExporting) return;
  keepPlanDetails();
  const details = planDetails();
  const rows = matrixRows(generatedData, details);
  state.isExporting = true;
  const release = busyButton(byId<HTMLButtonElement>('export-btn'), 'Exporting...');
  try {
    const file = await (await ensureDocx()).weeklyWordFile(rows);
    download(file, weeklyFileName(details), file.type);
    if (state.generatedData === generatedData) state.isUnsaved = false;
  } catch (error) {
    console.warn('⚠️ The Word file could not be written', error);
    alert(`Export failed: ${messageOf(error)}`);
  } finally {
    state.isExporting = false;
    release();
  }
}
