import { publish } from '../../core/page';
import * as timer from './timer';

const { startTimer, ...actions } = timer;
type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);

export { startTimer };
