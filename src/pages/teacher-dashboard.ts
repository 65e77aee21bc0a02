import '../core';
import '../ui';
import '../navigation';
import '../accounts';
import './classroom/lazy-actions';
import { isPublished, wrap } from '../core/page';
import { whileBusy } from '../ui/waiting/while-busy';
import { loadSupportTools, loadTeacherBundle } from './classroom/bundles';
import { start } from './classroom/start';

// Here the sign-in comes with the page, and may be done before the dashboard's styles have come.
wrap('showTeacherDashboard', async (next, ...args) => {
  if (!isPublished('loadAllData')) await whileBusy('Loading dashboard...', loadTeacherBundle());
  return next(...args);
});

void start().then(loadSupportTools);
