import './not-taken.css';
import { publish } from '../../core/page';
import * as exportSelection from '../results/export-selection';
import { importStudentsFromExcel } from '../roster/import-students';
import * as rosterFiles from '../roster/roster-files';
import { copyTextWithFeedback } from './copy-button';
import * as notTaken from './not-taken';
import * as reminders from './reminders';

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
