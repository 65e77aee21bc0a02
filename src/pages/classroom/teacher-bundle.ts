/** Everything from a teacher's sign-in on. */
import '../../core/class-data';
import '../../accounts/accounts.css';
import '../../accounts';
import '../../assistant/keys';
import '../../dashboard';
import '../../lessons';
import '../../tools/tools-section.css';
import { publishLater } from '../../core/page';

publishLater(
  () => import('../../tools'),
  [
    'exportAllResultsToExcel',
    'exportStudentsToCSV',
    'bulkResetStudentPasswords',
    'bulkDeleteCompletedResults',
    'generateRandomLessonCode',
    'showToolsHelp',
  ],
);
