import { serverNow } from '../platform-time';

/** Today by the UTC calendar, as file names carry it. */
export const fileDate = (): string => new Date(serverNow()).toISOString().slice(0, 10);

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

/** Without the mark, spreadsheet programs on Windows take the letters for those of an old code page: "PeÃ±a". */
export const downloadCsv = (lines: string, name: string): void =>
  download(`\uFEFF${lines}`, name, 'text/csv');
