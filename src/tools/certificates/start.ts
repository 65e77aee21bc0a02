import { createPage, TEXT_FIELDS } from '../../domain/tools/certificate';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { byId } from '../../ui/elements';
import { keepFocusedInView } from '../controls';
import { onFieldChanged, takeBase } from './canvas/apply-to-all';
import { cmRebuildCanvas, fitCanvasToBackdrop, showCurrentPage } from './canvas/canvas';
import { onPressOutsideCanvas, setUpEditing } from './canvas/editing';
import { fitTexts } from './canvas/fit-texts';
import { setUpToolbar } from './canvas/toolbar';
import { loadTypefaces } from './export/exports';
import { controlOf, saveCurrentPage } from './form';
import { clearHistory, forgetRedo, hasUnsavedChanges, onHistoryKey, pushHistory } from './history';
import { cmHandleLogoFile } from './logos';
import { certificates, currentPage } from './state';
import { watchTyping } from './typing-steps';

function listenToForm(): void {
  for (const field of TEXT_FIELDS) {
    const control = controlOf(field);
    control.addEventListener('focus', pushHistory);
    control.addEventListener('input', () => {
      saveCurrentPage();
      cmRebuildCanvas();
      onFieldChanged(field);
    });
  }
  byId('cm-logo-file').addEventListener('change', cmHandleLogoFile);
}

export function startCertificates(): void {
  Object.assign(certificates, { pages: [createPage()], current: 0 });
  takeBase(currentPage());
  clearHistory();
  showCurrentPage();

  listenToForm();
  watchTyping(forgetRedo);
  setUpEditing();
  setUpToolbar();
  keepFocusedInView(byId('cm-tabs'));
  askBeforeLeaving(hasUnsavedChanges);
  document.addEventListener('keydown', onHistoryKey);
  document.addEventListener('pointerdown', onPressOutsideCanvas);
  window.addEventListener('resize', fitCanvasToBackdrop);
  document.fonts.addEventListener('loadingdone', fitTexts);
  loadTypefaces(true).catch(error =>
    console.warn('⚠️ The certificates are shown without their typefaces:', error),
  );
}
