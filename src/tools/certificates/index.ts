import { publish } from '../../core/page';
import { cmApplyToAll, cmApplyToThisPage, cmDismissApply } from './apply-to-all';
import { cmRebuildCanvas } from './canvas';
import { cmElementMenu } from './editing';
import { cmExportDOCX, cmExportPDF } from './exports';
import { cmRedo, cmUndo } from './history';
import * as logos from './logos';
import * as pageActions from './page-actions';
import { cmAlignText, cmToggleStyle } from './toolbar';

const actions = {
  ...logos,
  ...pageActions,
  cmAlignText,
  cmApplyToAll,
  cmApplyToThisPage,
  cmDismissApply,
  cmElementMenu,
  cmExportDOCX,
  cmExportPDF,
  cmRebuildCanvas,
  cmRedo,
  cmToggleStyle,
  cmUndo,
};
type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);

export { startCertificates } from './start';
