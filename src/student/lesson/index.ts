import { publish, publishLater } from '../../core/page';
import { extractYouTubeId } from '../../domain/links';
import './lesson.css';
import * as demoLesson from './demo';
import * as demoResults from './demo-results';
import { enterLesson } from './enter-lesson';
import * as fullscreen from './fullscreen';
import { loadLessonPage } from './lesson-page';
import * as materials from './materials';
import * as nextStep from './next-step';
import * as rotation from './rotation';
import { listenToScreen } from './screen-changes';
import { settleAttempt } from './settle-attempt';
import * as videos from './videos';
import * as youTube from './youtube';

const actions = {
  ...demoLesson,
  ...demoResults,
  ...fullscreen,
  ...materials,
  ...nextStep,
  ...rotation,
  ...videos,
  ...youTube,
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
demoLesson.initializeDemoLesson();
demoLesson.addDemoAccessButton();
