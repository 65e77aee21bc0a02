/*
 * Puts the problem report's operations on the shared `page` and starts to listen for screenshots;
 * the `ProblemReport` names run the same functions as the `BugReport` ones.
 */
import './problem-report.css';
import { publish } from '../../core/page';
import { closeBugReportModal, ensureBugReportModal, openBugReportModal } from './dialog';
import { clearBugScreenshot, listenForScreenshots, setBugScreenshot } from './screenshot';
import { submitBugReport } from './submit';

const actions = {
  ensureBugReportModal,
  openBugReportModal,
  closeBugReportModal,
  clearBugScreenshot,
  setBugScreenshot,
  submitBugReport,
  openProblemReportModal: openBugReportModal,
  closeProblemReportModal: closeBugReportModal,
  submitProblemReport: submitBugReport,
};

type Actions = typeof actions;
/**
 * Merged into the type of `page`, so that `page.submitBugReport()` type-checks.
 */
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
listenForScreenshots();
