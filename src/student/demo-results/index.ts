/*
 * Publishes what its demo-results module exports as typed operations of the page.
 */
import './demo-results.css';
import { publish } from '../../core/page';
import * as actions from './demo-results';

type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}
publish(actions);
