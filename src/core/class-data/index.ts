/*
 * Hands the functions that load and tidy a teacher's lists to `publish`, and merges their types
 * into `PageOperations`, so the declared type follows the object.
 */
import { publish } from '../page';
import { cleanupOrphanedInProgressRecords, loadAllData } from './load-data';
import { loadNews } from './load-news';
import { handleSessionError, resetSessionErrorCount } from './session-errors';

/** What only a teacher's page needs of the core. */
const operations = {
  loadAllData,
  loadNews,
  cleanupOrphanedInProgressRecords,
  handleSessionError,
  resetSessionErrorCount,
};

type Operations = typeof operations;
declare module '../page' {
  interface PageOperations extends Operations {}
}

publish(operations);
