import { vi } from 'vitest';
import { find } from './screen';

export const fillStorage = () =>
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('The store is full', 'QuotaExceededError');
  });

/** Files as a drop or a paste carries them. */
export function transferOf(...files: File[]): DataTransfer {
  const transfer = new DataTransfer();
  for (const file of files) transfer.items.add(file);
  return transfer;
}

export function chooseFiles(selector: string, ...files: File[]): void {
  find(selector).files = transferOf(...files).files;
  find(selector).dispatchEvent(new Event('change', { bubbles: true }));
}

/** The files that are offered for download from now on. */
export function catchDownloads(): File[] {
  const files: File[] = [];
  const addresses = vi.spyOn(URL, 'createObjectURL');
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    files.push(new File([addresses.mock.lastCall![0] as Blob], this.download));
  });
  return files;
}

/** The teacher looks at another app. The returned function ends that without a further event. */
export function hidePage(): () => void {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  return () => hidden.mockRestore();
}

/** The phone drops the hidden page. The test then opens it anew. */
export const dropHiddenPage = (): void => hidePage()();
