/*
 * Publishes the two landing actions on import, while `startLanding` is passed on for a caller to
 * run.
 */
import { publish } from '../../core/page';
import { joinLesson, showHomeScreenInstructions } from './widgets';

export { startLanding } from './widgets';

const actions = { joinLesson, showHomeScreenInstructions };

type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
