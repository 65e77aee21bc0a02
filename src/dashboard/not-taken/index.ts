/*
 * Publishes the section's operations on the shared page object and adds their types to
 * PageOperations, so callers are type-checked.
 */
import { publish } from '../../core/page';
import './not-taken.css';
import { copyTextWithFeedback } from './copy-button';
import * as notTaken from './not-taken';
import * as reminders from './reminders';

const actions = { ...notTaken, ...reminders, copyTextWithFeedback };

type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
