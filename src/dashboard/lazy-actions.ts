/*
 * Hands publishLater the names of actions together with a function that imports their module, so
 * the import begins only when that function is called. A listener passes a chosen spreadsheet file
 * on to one of these actions.
 */
import { page, publishLater } from '../core/page';

publishLater(
  () => import('./spreadsheet-actions'),
  [
    'downloadStudentTemplate',
    'importStudentsFromExcel',
    'exportStudentsToExcel',
    'exportResultsToExcelMultiTab',
  ],
);

publishLater(
  () => import('./not-taken'),
  [
    'loadNotTakenSection',
    'refreshNotTaken',
    'updateNotTakenSection',
    'toggleAllNotTakenLessons',
    'copyNotTakenAllLessons',
    'exportNotTakenToExcel',
  ],
);

publishLater(
  () => import('./item-analysis'),
  [
    'initializeItemAnalysis',
    'refreshItemAnalysis',
    'updateItemAnalysis',
    'filterItemAnalysis',
    'exportItemAnalysisReport',
    'showItemAnalysisGuide',
  ],
);

// Listening on the document also catches an input that is drawn or replaced later, because change
// events bubble.
document.addEventListener('change', event => {
  if ((event.target as Element).id === 'import-excel-input') void page.importStudentsFromExcel(event);
});
