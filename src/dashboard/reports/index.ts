/*
 * Gathers the dashboard's report operations into one object for publish, and derives the added
 * members of PageOperations from that same object, so a new export in a spread module is typed
 * without further work.
 */
import './reports.css';
import { publish } from '../../core/page';
import { copyTextWithFeedback } from './copy-text';
import * as exportSelection from './export-selection';
import { importStudentsFromExcel } from './import-students';
import * as notTaken from './not-taken';
import * as reminders from './reminders';
import * as rosterFiles from './roster-files';

const actions = {
  ...rosterFiles,
  importStudentsFromExcel,
  ...exportSelection,
  ...notTaken,
  ...reminders,
  copyTextWithFeedback,
};

type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
