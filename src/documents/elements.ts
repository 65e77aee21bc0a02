import { takeChosenFiles } from '../core/files/choose-file';
import { field } from '../ui/elements';

/** The engine chosen in the radio group `ai-provider`. */
export const getProvider = (): string =>
  document.querySelector<HTMLInputElement>('input[name="ai-provider"]:checked')?.value ?? 'gemini';

export function onProviderChange(listener: () => void): void {
  for (const radio of document.getElementsByName('ai-provider')) radio.addEventListener('change', listener);
}

export function onFilesPicked(id: string, take: (files: File[]) => unknown): void {
  field(id).addEventListener('change', event => {
    const files = takeChosenFiles(event);
    if (files.length) take(files);
  });
}

/** Files attached for Science would shape a lesson in Mathematics, so this asks whether to use them again. */
export const confirmOldAttachments = (names: string[], lastSubject: string): boolean =>
  !names.length ||
  confirm(
    `Still attached from ${lastSubject}: ${names.join(', ')}. Should the AI use this for the new lesson too?`,
  );
