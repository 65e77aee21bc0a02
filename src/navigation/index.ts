/*
 * Publishes the navigation functions on `page` as soon as it is imported. The type is taken from
 * the same object, so a new entry is typed and offered together. `__ovrRestoreDone` stays false
 * until `startUp` ends.
 */
import './navigation.css';
import { publish } from '../core/page';
import { refuseStudent } from './expired-lesson';
import { goHome, openStudentPortal, openTeacherDashboard, showLanding } from './landing';
import { showStudentPortalTab } from './portal-tabs';
import { restoreSession } from './restore-session';
import { showPage, showPageWithTransition } from './show-page';

const actions = {
  showPage,
  showPageWithTransition,
  showLanding,
  goHome,
  openStudentPortal,
  openTeacherDashboard,
  showStudentPortalTab,
  restoreSession,
  refuseStudent,
  __ovrRestoreDone: false,
};

type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
