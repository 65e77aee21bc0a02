import { importWriter } from '../../../core/files/import-writer';
import { retryImport } from '../../../core/retry-import';
import { messageOf } from '../../../domain/basics/errors';

const importExports = () => import('./exports');

/**
 * The certificates live in this page only. Once a new release has taken these files away, it would have to be
 * reloaded before an export.
 */
export const prepareExport = (): Promise<unknown> =>
  retryImport(importExports, { silent: true })
    .then(({ fetchPdfWriter }) => fetchPdfWriter())
    .catch(() => {});

async function exportAs(kind: 'PDF' | 'DOCX'): Promise<void> {
  try {
    const exports = await importWriter(importExports);
    await exports[`cmExport${kind}`]();
  } catch (error) {
    console.error(`❌ ${kind} export failed:`, error);
    alert(`${kind} export failed: ${messageOf(error)}`);
  }
}

export const cmExportPDF = (): Promise<void> => exportAs('PDF');
export const cmExportDOCX = (): Promise<void> => exportAs('DOCX');
