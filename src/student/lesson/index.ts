import { publish, publishLater } from '../../core/page';
import { extractYouTubeId } from '../../domain/links';
import './lesson.css';
import { addDemoAccessButton } from './demo-offer';
import { enterLesson } from './enter-lesson';
import { loadLessonPage } from './lesson-page';
import * as materials from './materials';
import * as nextStep from './next-step';
import { listenToScreen } from './screen-changes';
import { settleAttempt } from './settle-attempt';
import * as fullscreen from './video/fullscreen';
import * as rotation from './video/rotation';
import * as videos from './video/videos';
import * as youTube from './video/youtube';

const actions = {
  ...fullscreen,
  ...materials,
  ...nextStep,
  ...rotation,
  ...videos,
  ...youTube,
  addDemoAccessButton,
  enterLesson,
  extractYouTubeId,
  loadLessonPage,
  settleAttempt,
};
type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}
publish(actions);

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

listenToScreen();
addDemoAccessButton();
