/** Everything from a teacher's sign-in on. */
import '../../core/class-data';
import '../../accounts/accounts.css';
import '../../accounts';
import '../../dashboard';
import '../../lessons';
import '../../tools/tools-section.css';
import { AppSettings } from '../../admin/locks';
import { startAssistant } from '../../assistant';
import { publish, publishLater } from '../../core/page';
import { loadToolsSection } from '../../tools/tools-section';
import { loadPresentations } from './embedded-presentations';

// `loadToolsSection` is published at once, as its module is imported above. The names in the lists
// that follow stand for modules that are fetched when one of them is first called.
publish({ loadToolsSection });

publishLater(loadPresentations, ['initPresentationTools', 'pptOpenGenerator', 'pptLoadLessonPlanForPPT']);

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

publishLater(
  () => import('../../documents/lesson-plan'),
  ['initLessonPlanTools', 'lpOpenGenerator', 'lpBackToTools', 'lpLoadSavedLessonPlan'],
);

// The assistant starts after the operations are published, so they can already be called by then.
startAssistant();
// Nothing waits for the settings here.
void AppSettings.init();
