/*
 * Holds the one picture that goes with a report and shows it in the dialog. A chosen or pasted
 * file is read into a data URL; `show` keeps it and swaps the upload area for the preview, or back
 * again for null. `screenshot` hands it to whoever composes the report.
 */
import { readDataUrl } from '../../core/files/read-file';
import { findById, setShown } from '../../ui/elements';

let attached: string | null = null;

export const screenshot = (): string | null => attached;

function show(dataUrl: string | null): void {
  attached = dataUrl;
  // Asked before the areas swap, as hiding a focused control takes the focus from it.
  const hadFocus = document.activeElement?.closest('#screenshot-upload-area, #screenshot-preview-container');
  setShown('screenshot-preview-container', dataUrl);
  setShown('screenshot-upload-area', !dataUrl);
  const preview = findById<HTMLImageElement>('screenshot-preview');
  if (dataUrl) preview?.setAttribute('src', dataUrl);
  else preview?.removeAttribute('src');
  // The two controls take each other's place, and the focus with it.
  const nextControl = dataUrl ? '#screenshot-preview-container button' : '#bug-screenshot-input';
  if (hadFocus) document.querySelector<HTMLElement>(nextControl)?.focus();
}

export const setBugScreenshot = (dataUrl: string): void => show(dataUrl);

export function clearBugScreenshot(): void {
  const input = findById<HTMLInputElement>('bug-screenshot-input');
  // Without this, choosing the same file again would fire no `change` event.
  if (input) input.value = '';
  show(null);
}

function attach(file: File | null | undefined): void {
  // A paste without a picture brings no file, and the earlier screenshot stays.
  if (file)
    readDataUrl(file).then(setBugScreenshot, error =>
      console.warn('⚠️ The screenshot could not be read', error),
    );
}

/** A picture is chosen from the files, or pasted anywhere while the dialog is open. */
export function listenForScreenshots(): void {
  document.addEventListener('change', ({ target }) => {
    if (target instanceof HTMLInputElement && target.id === 'bug-screenshot-input') attach(target.files?.[0]);
  });
  document.addEventListener('paste', event => {
    if (!findById('bug-report-modal')?.classList.contains('active')) return;
    const picture = [...(event.clipboardData?.items ?? [])].find(item => item.type.includes('image'));
    attach(picture?.getAsFile());
  });
}
