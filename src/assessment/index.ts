import './question-screen.css';
import './question-card.css';
import './attempt.css';
import { publish } from '../core/page';
import { addAnswerEventListeners } from './answers';
import { initializeAssessmentProtection } from './anti-cheat/copy-protection';
import { antiCheatLifecycle } from './anti-cheat/lifecycle';
import { antiCheat } from './anti-cheat/monitor';
import * as countdown from './countdown';
import { deviceSync } from './device-sync';
import * as heartbeat from './heartbeat';
import * as instructions from './instructions';
import * as lifelines from './lifelines';
import * as locks from './locks';
import * as pageMoves from './page-moves';
import { renderQuestionPalette } from './palette';
import * as questionScreen from './question-screen';
import * as questionSets from './question-sets';
import * as renderers from './renderers';
import { restoreAssessment } from './restore';
import { takeCloudRow } from './resume';
import { setFinalAnswer } from './set-answer';
import { renderSetAnswerActionBar } from './set-answer-bar';
import * as start from './start';
import { getQuestionStatusBadge } from './status-badge';
import { stickyQuizBar } from './sticky-bar';
import { handleTeacherResetAssessment, setupTeacherResetWatchdog } from './teacher-reset';
import { lookBeforeSubmittingLate } from './time-over';

const actions = {
  ...questionSets,
  ...questionScreen,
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

type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
stickyQuizBar();
antiCheatLifecycle();
lookBeforeSubmittingLate();
