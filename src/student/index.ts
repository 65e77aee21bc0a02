/*
 * Publishes the sign-in, logout and demo-session operations on the page, and calls showKeptNotice
 * only after they are registered.
 */
import { publish } from '../core/page';
import './sign-in.css';
import * as demoSession from './demo-session';
import * as logout from './logout';
import { showKeptNotice, showStudentLoginError, studentLogin } from './sign-in';

const actions = { showStudentLoginError, studentLogin, ...logout, ...demoSession };
type Actions = typeof actions;
declare module '../core/page' {
  interface PageOperations extends Actions {}
}
publish(actions);
showKeptNotice();
