/*
 * Gathers the handlers of the presentation tool from the modules that own them into one map and
 * hands it to publish under fixed names. Importing this module is enough to do so, and it brings
 * in the tool's style sheets as well. The type of the same map is merged into PageOperations, so a
 * name added to the map is known to typed callers without a second declaration.
 */
import './generator.css';
import './points-table.css';
import './intake/input-panel.css';
import './editing/slide-cards.css';
import './slideshow/slideshow.css';
import { publish } from '../core/page';
import * as edit from './editing/edit-deck';
import { calculateDeckQuality } from './editing/quality-card';
import { focusCard } from './editing/slide-cards';
import { closeGeminiHelpModal, openGeminiHelpModal } from './engines/providers';
import { generatePPTX } from './export-pptx';
import * as generator from './generator';
import { generatePresentation } from './intake/generate';
import { browseFile, toggleManual } from './intake/input-panel';
import * as gatedDrawings from './pictures/ad-gate';
import * as pictures from './pictures/draw-pictures';
import * as printouts from './printouts/open-printout';
import { saveCurrentPresentation, updateSavedPresentation } from './saved/save-deck';
import * as saved from './saved/saved-list';
import * as slideshow from './slideshow/navigation';
import * as presenter from './slideshow/presenter';

/**
 * Callers depend on the keys, so a handler may be renamed in its own module as long as its key
 * stays. Bare references pass the caller's arguments on unchanged. The spread of gatedDrawings
 * adds the exports of its module under their own names; as later keys win in an object literal, an
 * equal name further down would replace one of them.
 */
const actions = {
  initPresentationTools: generator.init,
  pptOpenGenerator: generator.openGenerator,
  pptResetToolsView: generator.resetToolsView,
  pptBackToTools: generator.resetToolsView,
  pptLoadLessonPlanForPPT: generator.loadLessonPlanForPPT,
  pptSwitchTab: generator.switchTab,
  pptSetViewMode: generator.setViewMode,
  pptReset: generator.reset,

  pptBrowseFile: browseFile,
  pptToggleManual: toggleManual,
  pptGeneratePresentation: generatePresentation,
  pptOpenGeminiHelp: openGeminiHelpModal,
  pptCloseGeminiHelp: closeGeminiHelpModal,

  pptAddNewSlide(): void {
    // The slide has to be in the deck before its card can be focused. Infinity lies past any real
    // index, so the number of slides need not be known here.
    edit.addNewSlide();
    // It stands at the end of a long page.
    focusCard(Number.POSITIVE_INFINITY, 'input');
  },
  pptDeleteSlide: edit.deleteSlide,
  pptDuplicateSlide: edit.duplicateSlide,
  pptMoveSlide: edit.moveSlide,
  pptAddPointToSlide: edit.addPointToSlide,
  pptRemovePointFromSlide: edit.removePointFromSlide,
  pptHandleEditSlideTitle: edit.handleEditSlideTitle,
  pptHandleEditSlidePoints: edit.handleEditSlidePoints,
  pptHandleEditSlidePart: edit.handleEditSlidePart,
  pptHandleEditSlideVisual: edit.handleEditSlideVisual,
  pptHandleEditSlideNotes: edit.handleEditSlideNotes,
  pptHandleEditSlideAnswer: edit.handleEditSlideAnswer,
  pptGetQualityScore: calculateDeckQuality,

  ...gatedDrawings,
  pptGenerateSlideVisual: pictures.generateSlideVisual,
  pptGenerateSlideBackground: pictures.generateSlideBackground,
  pptGenerateAllImages: pictures.generateAllImages,
  pptGenerateAllBackgrounds: pictures.triggerSequentialBackgroundGeneration,
  pptSetSlideImageProvider: pictures.setSlideImageProvider,

  pptStartPresentation: slideshow.startPresentation,
  pptStopPresentation: slideshow.stopPresentation,
  pptNextSlide: slideshow.nextSlide,
  pptPrevSlide: slideshow.prevSlide,
  pptSetSlide: slideshow.setSlide,
  pptHandleTouchStart: slideshow.handleTouchStart,
  pptHandleTouchEnd: slideshow.handleTouchEnd,
  pptOpenPresenterView: presenter.openPresenterView,
  pptClosePresenterView: presenter.closePresenterView,
  pptPresenterNext: presenter.presenterNext,
  pptPresenterPrev: presenter.presenterPrev,

  pptGeneratePPTX: generatePPTX,
  pptExportMarkdown: printouts.exportMarkdown,
  pptExportHandoutPDF: printouts.exportHandoutPDF,
  pptExportWorksheet: printouts.exportWorksheet,
  pptExportTeacherScript: printouts.exportTeacherScript,

  pptSaveCurrentPresentation: saveCurrentPresentation,
  pptUpdateSavedPresentation: updateSavedPresentation,
  pptDeleteSavedPresentation: saved.deleteSavedPresentation,
  pptEditSavedPresentation: saved.editSavedPresentation,
  pptDownloadSavedPresentation: saved.downloadSavedPresentation,
};

type Actions = typeof actions;
declare module '../core/page' {
  // Only an interface can be merged into one of another module, which a type alias cannot. The
  // body is empty because Actions supplies the members.
  interface PageOperations extends Actions {}
}

// Imports are evaluated before this line, so the handlers in the map are in place when it runs.
publish(actions);
