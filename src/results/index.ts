import './results.css';
import { publish } from '../core/page';
import { calculateScoreFromAnswers, gradeAndNormalizeAnswers } from '../domain/results/grading';
import './advance';
import { triggerDashboardUpdate } from './dashboard-message';
import { saveResultToCloud } from './hand-in';
import { saveResultToSupabase } from './mirror';
import { showResults } from './results-page';
import * as submission from './submission';
import { reportSyncBugToTeacher, showTeacherSyncBugNotification } from './sync-bug';
import { forceTeacherDashboardSync, verifySyncStatus } from './verify-completed';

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

type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
