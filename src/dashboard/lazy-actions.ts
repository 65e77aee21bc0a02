import { page, publishLater } from '../core/page';
import { patiently } from '../core/retry-import';

publishLater(
  patiently(() => import('./spreadsheet-actions')),
  [
    'downloadStudentTemplate',
    'importStudentsFromExcel',
    'exportStudentsToExcel',
    'exportResultsToExcelMultiTab',
  ],
);

publishLater(
  patiently(() => import('./not-taken')),
  ['loadNotTakenSection', 'toggleAllNotTakenLessons', 'copyNotTakenAllLessons', 'exportNotTakenToExcel'],
);

publishLater(
  patiently(() => import('./item-analysis')),
  [
    'initializeItemAnalysis',
    'refreshItemAnalysis',
    'filterItemAnalysis',
    'exportItemAnalysisReport',
    'showItemAnalysisGuide',
  ],
);

document.addEventListener('change', event => {
  if ((event.target as Element).id === 'import-excel-input') void page.importStudentsFromExcel(event);
});
