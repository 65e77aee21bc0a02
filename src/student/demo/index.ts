/*
 * Merges the exports of both demo modules into one object and publishes them as page operations.
 */
import './demo-results.css';
import { publish } from '../../core/page';
import * as demo from './demo';
import * as demoResults from './demo-results';

const actions = { ...demo, ...demoResults };
type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}
publish(actions);
