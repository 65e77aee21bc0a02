/** Today by the UTC calendar, as file names carry it. */
export const fileDate = (): string => new Date().toISOString().slice(0, 10);

export function download(content: BlobPart, name: string, type: string): void {
  const url = URL.createObjectURL(new Blob([content], { type }));
  const link = document.createElement('a');
  link.href = url;
  link.download = name;
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(url), 60_000);
}

export function downloadJson(value: unknown, name: string): void {
  download(JSON.stringify(value, null, 2), name, 'application/json');
}

/** One field of a CSV line. Spreadsheet programs run a text that begins like a formula; an apostrophe stops them. */
export function csvField(value: unknown): string {
  const text = String(value ?? '');
  const safe = typeof value === 'string' && /^[=+\-@\t\r]/.test(text) ? `'${text}` : text;
  return `"${safe.replaceAll('"', '""')}"`;
}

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
