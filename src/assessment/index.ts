/*
 * Puts the assessment together when the module is loaded: it brings in the styles, gathers the
 * functions of the neighbouring modules in one table and publishes that on the shared page object.
 * Code elsewhere can then call them through page without importing them. After that it starts the
 * parts that run by themselves: the sticky bar, the anti-cheat lifecycle and the recheck around
 * the automatic hand-in.
 */
import './questions/question-screen.css';
import './questions/question-card.css';
import './attempt/attempt.css';
import { publish } from '../core/page';
import { retryImport } from '../core/retry-import';
import { initializeAssessmentProtection } from './anti-cheat/copy-protection';
import { antiCheatLifecycle } from './anti-cheat/lifecycle';
import { antiCheat } from './anti-cheat/monitor';
import * as countdown from './attempt/countdown';
import { deviceSync } from './attempt/device-sync';
import * as heartbeat from './attempt/heartbeat';
import * as instructions from './attempt/instructions';
import * as questionSets from './attempt/question-sets';
import { restoreAssessment } from './attempt/restore';
import { takeCloudRow } from './attempt/resume';
import * as start from './attempt/start';
import { stickyQuizBar } from './attempt/sticky-bar';
import { handleTeacherResetAssessment, setupTeacherResetWatchdog } from './attempt/teacher-reset';
import { recheckBeforeLateSubmit } from './attempt/time-over';
import { addAnswerEventListeners } from './questions/answers';
import * as lifelines from './questions/lifelines';
import * as locks from './questions/locks';
import * as pageMoves from './questions/paging';
import { renderQuestionPalette } from './questions/palette';
import { loadQuiz, loadQuizPage } from './questions/question-screen';
import * as renderers from './questions/renderers';
import { setFinalAnswer } from './questions/set-answer';
import { renderSetAnswerActionBar } from './questions/set-answer-bar';
import { getQuestionStatusBadge } from './questions/status-badge';

/** Few attempts need it, and the questions don't wait for it. */
const offerNotYou = (): void => {
  // The module is fetched on demand. A failed load is swallowed, while an error thrown by
  // offerNotYou itself is not.
  retryImport(() => import('./attempt/not-you'), { silent: true }).then(
    module => module.offerNotYou(),
    () => {},
  );
};

/**
 * A spread module publishes whatever it exports at run time, so a new export in one of them
 * becomes a page operation too. Where two entries share a name, the later one wins.
 */
const actions = {
  offerNotYou,
  ...questionSets,
  loadQuiz,
  loadQuizPage,
  ...pageMoves,
  ...locks,
  ...lifelines,
  ...countdown,
  ...renderers,
  addAnswerEventListeners,
  getQuestionStatusBadge,
  renderQuestionPalette,
  renderSetAnswerActionBar,
  setFinalAnswer,
  ...instructions,
  ...start,
  ...heartbeat,
  restoreAssessment,
  takeCloudRow,
  antiCheat,
  deviceSync,
  initializeAssessmentProtection,
  setupTeacherResetWatchdog,
  handleTeacherResetAssessment,
};

/**
 * An interface can extend a named type but not a typeof expression, hence the alias. A function
 * added to the table is thereby typed on page as well.
 */
type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
stickyQuizBar();
antiCheatLifecycle();
recheckBeforeLateSubmit();
