import './question-screen.css';
import './question-card.css';
import { publish } from '../core/page';
import * as countdown from './countdown';
import * as lifelines from './lifelines';
import * as locks from './locks';
import * as pageMoves from './page-moves';
import { renderQuestionPalette } from './palette';
import * as questionScreen from './question-screen';
import * as questionSets from './question-sets';
import { setFinalAnswer } from './set-answer';
import { renderSetAnswerActionBar } from './set-answer-bar';
import { stickyQuizBar } from './sticky-bar';

const actions = {
  ...questionSets,
  ...questionScreen,
  ...pageMoves,
  ...locks,
  ...lifelines,
  ...countdown,
  renderQuestionPalette,
  renderSetAnswerActionBar,
  setFinalAnswer,
};

type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
stickyQuizBar();
