import { publish } from '../core/page';
import './dashboard.css';
import * as broadcasts from './broadcasts';
import { showDashboardNotification } from './completion-notices';
import * as deadlines from './deadlines';
import * as drawer from './drawer';
import { updateDashboardStats } from './figures';
import { dashboardSync } from './live-updates';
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
};

type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);

if (location.pathname.includes('teacher-dashboard')) deadlines.startDeadlineNotifications();
