import { publish } from '../core/page';
import './dashboard.css';
import * as broadcasts from './broadcasts';
import { showDashboardNotification } from './completion-notices';
import { updateCountdownTimer } from './countdowns';
import * as deadlines from './deadlines';
import { deleteResult, deleteResultGroup } from './delete-results';
import * as drawer from './drawer';
import { autoSubmitExpiredAssessment, resetStudentAttempt } from './end-attempts';
import { saveEssayScores } from './essay-scores';
import * as exporting from './export-results';
import { updateDashboardStats } from './figures';
import { importResults } from './import-results';
import { dashboardSync } from './live-updates';
import * as monitor from './monitor';
import './reports/offers';
import * as retention from './reports/retention';
import { viewResultDetails } from './result-details';
import * as resultsTable from './results-table';
import * as roster from './roster';
import * as rosterChanges from './roster-changes';
import { setActiveMenuItem, showDashboardSection } from './sections';

const actions = {
  showDashboardSection,
  setActiveMenuItem,
  updateDashboardStats,
  ...drawer,
  dashboardSync,
  ...broadcasts,
  showDashboardNotification,
  ...deadlines,
  // Students
  ...roster,
  ...rosterChanges,
  // Attempts under way
  ...monitor,
  updateCountdownTimer,
  autoSubmitExpiredAssessment,
  resetStudentAttempt,
  // Results
  ...resultsTable,
  viewResultDetails,
  saveEssayScores,
  deleteResult,
  deleteResultGroup,
  ...exporting,
  importResults,
};

type Actions = typeof actions & typeof retention;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);

// The students' page never asks for a decision about old lessons.
if (!location.pathname.includes('student-portal')) publish(retention);

if (location.pathname.includes('teacher-dashboard')) deadlines.startDeadlineNotifications();
