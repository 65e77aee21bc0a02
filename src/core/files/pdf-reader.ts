import { GlobalWorkerOptions, getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url';
import { fetchBeforeImport } from '../fetch-before-import';
import { retryImport } from '../retry-import';

GlobalWorkerOptions.workerSrc = workerUrl;

/** After one failed start of its worker the library never tries again, so the worker's file is fetched first. */
export function openPdf(bytes: ArrayBuffer): Promise<ReturnType<typeof getDocument>> {
  // The library takes the buffer away from its caller, and the policy forbids `eval`.
  const open = async () => getDocument({ data: bytes.slice(0), isEvalSupported: false, verbosity: 0 });
  return retryImport(() => fetchBeforeImport(open, [workerUrl], import.meta.url));
}
