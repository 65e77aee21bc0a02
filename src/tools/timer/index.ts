/*
 * Publishes the exports of the timer module on the page, except startTimer, which is exported
 * instead.
 */
import { publish } from '../../core/page';
import * as timer from './timer';

const { startTimer, ...actions } = timer;
publish(actions);

export { startTimer };
