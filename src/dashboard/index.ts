import { onSessionLost } from '../core/class-data/load-data';
import { page, publish } from '../core/page';
import { onRecordsRemoved } from '../core/store';
import { onModalOpening } from '../ui/dialogs/dialog';
import { hideGlobalLoader } from '../ui/waiting/busy';
import { showConnection } from './live/connection-note';
import './dashboard.css';
import * as drawer from './drawer';
import * as broadcasts from './live/broadcasts';
import { showDashboardNotification } from './live/completion-notices';
import * as deadlines from './live/deadlines';
import { dashboardSync } from './live/live-updates';
import * as notifications from './live/notifications';
import { updateCountdownTimer } from './monitor/countdowns';
import { autoSubmitExpiredAssessment, resetStudentAttempt } from './monitor/end-attempts';
import * as monitor from './monitor/monitor';
import { deleteResult, deleteResultGroup } from './results/delete-results';
import { saveEssayScores } from './results/essay-scores';
import * as exporting from './results/export-results';
import { importResults } from './results/import-results';
import { updateDashboardStats } from './stats';
import './lazy-actions';
import { viewResultDetails } from './results/result-details';
import * as resultsTable from './results/results-table';
import * as retention from './retention/retention';
import * as roster from './roster/roster';
import * as rosterChanges from './roster/roster-changes';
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
  ...notifications,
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
onModalOpening(drawer.closeMobileMenu);
document.addEventListener('class-data-loaded', hideGlobalLoader);
document.addEventListener('class-data-loaded', showConnection);
onSessionLost(() => page.showLanding());
onRecordsRemoved(list => {
  if (list === 'students') page.loadStudentsTable();
  if (list === 'lessons') page.loadLessonsGrid();
  if (list === 'results') {
    page.loadResultsTable();
    page.loadInProgressTable();
  }
  page.updateDashboardStats();
});

// The students' page never asks for a decision about old lessons.
if (!location.pathname.includes('student-portal')) publish(retention);

if (location.pathname.includes('teacher-dashboard')) deadlines.startDeadlineNotifications();
