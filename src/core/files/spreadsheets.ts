import type { CellObject } from '@e965/xlsx';
import { DAY_MS, MANILA_MS, parseStamp } from '../../domain/basics/dates';
import { fetchBeforeImport } from '../fetch-before-import';
import { PageUpdatedError, retryImport } from '../retry-import';
import { download } from './download';
import type { Cell, Job, Outcome, ReadSheet, Sheet } from './spreadsheet-worker';
import workerUrl from './spreadsheet-worker?worker&url';

export type { Cell, ReadSheet, Sheet } from './spreadsheet-worker';

const XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** The library could not be fetched; the file may be all right. */
export class SpreadsheetsMissing extends Error {
  override message = 'The spreadsheet library is not loaded.';
}

/** A worker doesn't tell why it failed to start, so its file is fetched first. */
async function startWorker(): Promise<Worker> {
  const start = async () => new Worker(workerUrl, { type: 'module' });
  try {
    return await retryImport(() => fetchBeforeImport(start, [workerUrl], import.meta.url), { silent: true });
  } catch (error) {
    throw error instanceof PageUpdatedError ? error : new SpreadsheetsMissing();
  }
}

/** Each job gets a new worker, whose end frees the library. */
async function run(job: Job): Promise<unknown> {
  const worker = await startWorker();
  try {
    const outcome = await new Promise<Outcome>((resolve, reject) => {
      worker.addEventListener('message', ({ data }) => resolve(data));
      worker.addEventListener('error', () => reject(new SpreadsheetsMissing()));
      worker.postMessage(job);
    });
    if ('error' in outcome) throw new Error(outcome.error);
    return outcome.done;
  } finally {
    worker.terminate();
  }
}

/** The filled rows of the first sheet of an XLSX, XLS or CSV file. */
export const readSpreadsheet = async (file: Blob): Promise<ReadSheet> =>
  run({ file: await file.arrayBuffer() }) as Promise<ReadSheet>;

export type SheetColumn<Item> = [heading: string, width: number, value: (item: Item) => Cell | undefined];

/** A sheet with a row for each item. */
export const listSheet = <Item>(
  name: string,
  columns: SheetColumn<Item>[],
  items: readonly Item[],
): Sheet => ({
  name,
  widths: columns.map(([, width]) => width),
  rows: [
    columns.map(([heading]) => heading),
    ...items.map(item => columns.map(([, , value]) => value(item) ?? '')),
  ],
});

/** Offers a workbook for download. */
export async function saveWorkbook(fileName: string, sheets: Sheet[]): Promise<void> {
  download((await run({ sheets })) as ArrayBuffer, fileName, XLSX);
}

/** How this browser writes a day, in the words of spreadsheet programs: m/d/yyyy. */
const dayFormat = (): string =>
  new Intl.DateTimeFormat()
    .formatToParts(new Date(2025, 0, 2))
    .map(({ type, value }) => (type === 'literal' ? `"${value}"` : type[0].repeat(value.length)))
    .join('');

/** A real date, to sort and filter by; a text that names none stays as it is. */
export function dateCell(value: string, withTime = false): CellObject | string {
  const days = (parseStamp(value) + MANILA_MS) / DAY_MS + 25_569;
  if (Number.isNaN(days)) return value;
  return withTime
    ? { t: 'n', v: days, z: `${dayFormat()} hh:mm` }
    : { t: 'n', v: Math.floor(days), z: dayFormat() };
}
