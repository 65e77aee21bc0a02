import { type Row, rowsIn } from '../../domain/basics/wire';
import type { Result } from '../../domain/results/result-types';
import { apiClient, type RestError } from '../api/client';
import { serverNow } from '../platform-time';
import { noteListChange, removeRecords, storage, teacherLife } from '../store';
import { resultReader } from './store-lists';

/** The fields of the row that change, or `delete`. Undefined leaves the row as it is. */
type Change = Row | 'delete' | undefined;

/** Gets the result as the platform has it now, if it is still there, and when that was asked for. */
type Decide = (onPlatform: Result | undefined, readAt: number) => Change;

/** An open dialog of the browser, or a sleeping device, stops the page. A reply that waited so long is read anew. */
const OLD_MS = 5000;

async function readAndChange(id: Result['id'], decide: Decide, isAgain = false): Promise<Result | undefined> {
  const { signal } = teacherLife;
  const onPage = storage.results.find(result => result.id === id);
  const readAt = serverNow();
  const reply =
    onPage && (await teacherLife.during(apiClient.getResults(onPage.studentLrn, onPage.lessonId)));
  if (!isAgain && serverNow() - readAt > OLD_MS) return readAndChange(id, decide, true);
  const row = rowsIn(reply?.results).find(({ id: rowId }) => String(rowId) === String(id));
  const readRow = resultReader();
  const onPlatform = row && readRow(row);
  const change = decide(onPlatform, readAt);
  try {
    if (change === 'delete') await teacherLife.during(apiClient.deleteResult(id));
    else if (change) await teacherLife.during(apiClient.updateResult(id, change));
  } catch (error) {
    // Without a reply the change may have happened all the same. Reading the row again tells.
    if (isAgain || signal.aborted || (error as RestError).status) throw error;
    return readAndChange(id, decide, true);
  }
  if (!row || change === 'delete') removeRecords('results', result => result.id === id);
  else {
    const changedResult = readRow({ ...row, ...change });
    storage.results = storage.results.map(result => (result.id === id ? changedResult : result));
    if (change) noteListChange();
  }
  return onPlatform;
}

/** The last change of each result, for the next one to wait for. */
const changes = new Map<Result['id'], Promise<unknown>>();

/**
 * The way in which a teacher's page changes or deletes a result. What it holds is seconds or minutes old, and the student
 * may have handed in since. So the row is read anew, and `decide` answers at once what becomes of it: whoever has to ask
 * the teacher does so before, or lets it be and calls again. Answers the result as it was read.
 */
export function changeResult(id: Result['id'], decide: Decide): Promise<Result | undefined> {
  const change = teacherLife.during(Promise.resolve(changes.get(id))).then(() => readAndChange(id, decide));
  changes.set(
    id,
    change.catch(() => {}),
  );
  return change;
}
