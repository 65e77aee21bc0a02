/*
 * Publishes the sound action as soon as it is imported, and passes on `startShell`.
 */
import './shell.css';
import { publish } from '../core/page';
import { ovrPlaySound } from './sounds';

export { startShell } from './start-shell';

const actions = { ovrPlaySound };

type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
