/*
 * Publishes the certificate actions under the names that `data-action` attributes refer to, and
 * passes on `startCertificates`. Whatever `logos` and `page-actions` export is published as well,
 * so a helper exported there becomes an action too.
 */
import { publish } from '../../core/page';
import { cmApplyToThisPage, cmDismissApply } from './canvas/apply-to-all';
import { cmRebuildCanvas } from './canvas/canvas';
import { cmElementMenu } from './canvas/editing';
import { cmAlignText, cmToggleStyle } from './canvas/toolbar';
import { cmExportDOCX, cmExportPDF } from './export/load';
import { cmRedo, cmUndo } from './history';
import * as logos from './logos';
import * as pageActions from './page-actions';

publish({
  ...logos,
  ...pageActions,
  cmAlignText,
  cmApplyToThisPage,
  cmDismissApply,
  cmElementMenu,
  cmExportDOCX,
  cmExportPDF,
  cmRebuildCanvas,
  cmRedo,
  cmToggleStyle,
  cmUndo,
});

export { startCertificates } from './start';
