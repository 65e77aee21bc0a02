import { page, publishLater } from '../core/page';
import { patiently } from '../core/retry-import';

publishLater(
  patiently(() => import('./not-taken')),
  [
    'downloadStudentTemplate',
    'importStudentsFromExcel',
    'exportStudentsToExcel',
    'exportResultsToExcelMultiTab',
    'loadNotTakenSection',
    'toggleAllNotTakenLessons',
    'copyNotTakenAllLessons',
    'exportNotTakenToExcel',
  ],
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
