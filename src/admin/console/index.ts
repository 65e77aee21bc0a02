/*
 * Publishes the console's actions by name, with the theme switch as `toggleAdminTheme`, and passes
 * on `startConsole` to whoever starts the console.
 */
import { publish } from '../../core/page';
import { toggleTheme } from '../../ui/theme';
import { logout } from './api';
import { adminLogin, loadAll, switchAdminSection, switchAITab } from './frame';
import { refreshUsage } from './sections/usage';
import { deleteAllTeachers, purgeUsers } from './sections/users';

export { startConsole } from './frame';

publish({
  adminLogin,
  logout,
  loadAll,
  switchAdminSection,
  switchAITab,
  toggleAdminTheme: toggleTheme,
  refreshUsage,
  deleteAllTeachers,
  purgeUsers,
});
