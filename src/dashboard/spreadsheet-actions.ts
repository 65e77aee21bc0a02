/*
 * Merges the roster-file, import and export functions into one object, publishes it, and adds
 * their types to the page's operations.
 */
import { publish } from '../core/page';
import * as exportSelection from './results/export-selection';
import { importStudentsFromExcel } from './roster/import-students';
import * as rosterFiles from './roster/roster-files';

const actions = { ...rosterFiles, importStudentsFromExcel, ...exportSelection };

type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
