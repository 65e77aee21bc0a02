/*
 * Runs the CSV class list and the removal of completed results through `page`, where the import of
 * the folder's index has published them. Records are put straight into `storage`, and the dialogs
 * and the download are mocked, so the tests compare the text that is handed over, the questions
 * asked and the records left.
 */
import { expect, it, vi } from 'vitest';
import '.';
import * as files from '../core/files/download';
import { page, publish } from '../core/page';
import { storage } from '../core/store';
import { aResult } from '../testing/records';

// With `spy: true` the module keeps its real functions until one is overridden, so `fileDate`
// still answers.
vi.mock('../core/files/download', { spy: true });
publish({ updateDashboardStats() {}, loadResultsTable() {} });

it('a class list in CSV keeps LRNs, quotes and letters, and runs nothing', () => {
  const save = vi.mocked(files.downloadCsv).mockReturnValue();
  storage.students = [
    { lrn: '136728140987', name: 'Niño "Boy" Reyes' },
    { lrn: '2', name: '=1+1' },
  ];
  page.exportStudentsToCSV();
  expect(save.mock.calls[0][0]).toBe(
    `Username,Full Name\n"136728140987","Niño ""Boy"" Reyes"\n"2","'=1+1"\n`,
  );
});

it('results under way outlast the removal of the completed ones, which asks first', () => {
  const told = vi.spyOn(window, 'alert').mockReturnValue();
  // Refuses the first question and accepts later ones.
  const ask = vi.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValue(true);
  storage.results = [aResult({ status: 'completed' }), aResult({ status: 'in_progress' })];
  page.bulkDeleteCompletedResults();
  expect(storage.results).toHaveLength(2);
  page.bulkDeleteCompletedResults();
  expect(storage.results).toMatchObject([{ status: 'in_progress' }]);
  expect(ask).toHaveBeenLastCalledWith('Delete 1 completed result(s)? This cannot be undone.');
  page.bulkDeleteCompletedResults();
  expect(told).toHaveBeenLastCalledWith('⚠️ No completed results to delete');
});
