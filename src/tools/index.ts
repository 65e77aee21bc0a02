/*
 * Publishes the class operations for the page, and adds their types to `PageOperations`.
 */
import { publish } from '../core/page';
import * as classOperations from './class-operations';

type Actions = typeof classOperations;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}

publish(classOperations);
