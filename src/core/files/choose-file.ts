/** Lets the person choose a file; null when they think better of it. */
export function chooseFile(accept: string): Promise<File | null> {
  return new Promise(resolve => {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = accept;
    input.addEventListener('change', () => resolve(input.files?.[0] ?? null));
    input.addEventListener('cancel', () => resolve(null));
    input.click();
  });
}

/** Works on the file that an input holds, if any, and frees the input: the same file can be chosen again. */
export async function withChosenFile({ target }: Event, work: (file: File) => Promise<void>): Promise<void> {
  const input = target as HTMLInputElement;
  const [file] = input.files ?? [];
  if (!file) return;
  try {
    await work(file);
  } finally {
    input.value = '';
  }
}

/** The files that an input holds. It is emptied, so that the same file can be chosen again. */
export function takeChosenFiles({ target }: Event): File[] {
  const input = target as HTMLInputElement;
  const files = [...(input.files ?? [])];
  input.value = '';
  return files;
}

/** Marks a zone for as long as something is dragged over it, and takes the files that are dropped there. */
export function listenForDrops(zone: HTMLElement, take: (files: File[]) => unknown): void {
  for (const type of ['dragenter', 'dragover', 'dragleave', 'drop'] as const) {
    zone.addEventListener(type, event => {
      event.preventDefault();
      zone.classList.toggle('dragover', type === 'dragenter' || type === 'dragover');
      if (type === 'drop') take([...(event.dataTransfer?.files ?? [])]);
    });
  }
}
