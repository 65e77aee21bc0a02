/*
 * Publishes the operations of the student's lesson. Materials, next step, entry and lesson page
 * load together with this module and are registered at once. The video, demo and viewer modules
 * stay behind dynamic imports, and publishLater gets the names they are to supply. Last of all the
 * demo offer is put on the sign-in form.
 */
import { publish, publishLater } from '../../core/page';
import { extractYouTubeId } from '../../domain/links';
import './lesson.css';
import { addDemoAccessButton } from './demo-offer';
import { enterLesson } from './enter-lesson';
import { loadLessonPage } from './lesson-page';
import * as materials from './materials';
import * as nextStep from './next-step';
import { settleAttempt } from './settle-attempt';

/**
 * The names listed after the spreads would win over exports of the same name in materials or
 * next-step.
 */
const actions = {
  ...materials,
  ...nextStep,
  addDemoAccessButton,
  enterLesson,
  extractYouTubeId,
  loadLessonPage,
  settleAttempt,
};
type Actions = typeof actions;
/**
 * Merges these operations into the PageOperations type, so that a call such as
 * page.loadLessonPage() is type-checked in other modules too.
 */
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}
publish(actions);

/** For lessons with videos. */
publishLater(
  () => import('./video'),
  [
    'toggleFullscreen',
    'exitFullscreen',
    'updateFullscreenButton',
    'showMobileRotateNotice',
    'handleOrientationChange',
    'loadVideoCarousel',
    'updateCarouselControls',
    'previousVideo',
    'nextVideo',
    'loadGoogleDriveVideo',
    'loadOneDriveVideo',
    'loadYouTubeVideo',
    'initYouTubePlayer',
    'onYouTubePlayerReady',
    'onYouTubePlayerStateChange',
    'setupYouTubeVideoPlayer',
    'onVideoComplete',
  ],
);

/** For visitors. A student never needs the demo. */
publishLater(
  () => import('../demo'),
  ['initializeDemoLesson', 'loginAsDemo', 'logoutFromDemo', 'showDemoResultsPage', 'showDemoLogoutButton'],
);

/** No screen of ours opens these; other pages and the support staff may. */
publishLater(
  () => import('../viewers'),
  [
    'loadDirectVideo',
    'setupVideoPlayer',
    'watchVideoAgain',
    'showDocumentActionButtons',
    'startAssessmentFromButton',
    'viewMaterial',
    'showDocumentsButton',
    'showDocumentsViewer',
    'viewDocumentFullscreen',
    'showLogoutConfirmation',
  ],
);

// Runs on import, so the login form must be in the document by then; otherwise the call returns
// without an offer.
addDemoAccessButton();
