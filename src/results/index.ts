/*
 * Collects the operations of the hand-in and the results page in one object and publishes it on
 * the shared `page`, where callers reach them without importing their modules. Importing it also
 * loads the styles and runs `advance`.
 */
import './page/results.css';
import { publish } from '../core/page';
import { calculateScoreFromAnswers, gradeAndNormalizeAnswers } from '../domain/results/grading';
import './hand-in/advance';
import { triggerDashboardUpdate } from './hand-in/dashboard-message';
import { saveResultToCloud } from './hand-in/hand-in';
import { saveResultToSupabase } from './hand-in/mirror';
import * as submission from './hand-in/submission';
import { reportSyncBugToTeacher, showTeacherSyncBugNotification } from './hand-in/sync-bug';
import { forceTeacherDashboardSync, verifySyncStatus } from './hand-in/verify-completed';
import { showResults } from './page/results-page';

const actions = {
  ...submission,
  saveResultToCloud,
  saveResultToSupabase,
  forceTeacherDashboardSync,
  verifySyncStatus,
  reportSyncBugToTeacher,
  showTeacherSyncBugNotification,
  triggerDashboardUpdate,
  showResults,
  gradeAndNormalizeAnswers,
  calculateScoreFromAnswers,
};

/**
 * Derived from the object, so an operation added to `actions` is typed on `page` without a second
 * list.
 */
type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
