/*
 * Publishes the video functions on the shared page object, then draws the fullscreen button once
 * and starts listening for changes of the screen.
 */
import { publish } from '../../../core/page';
import * as fullscreen from './fullscreen';
import * as rotation from './rotation';
import { listenToScreen } from './screen-changes';
import * as videos from './videos';
import * as youTube from './youtube';

const actions = { ...fullscreen, ...rotation, ...videos, ...youTube };
type Actions = typeof actions;
declare module '../../../core/page' {
  interface PageOperations extends Actions {}
}
publish(actions);

fullscreen.updateFullscreenButton();
listenToScreen();
