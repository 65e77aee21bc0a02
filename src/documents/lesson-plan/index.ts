import './plan.css';
import './tab.css';
import { publish } from '../../core/page';
import * as editing from './editing';
import * as generate from './generate';
import * as outputs from './outputs';
import * as saving from './saving';
import * as tab from './tab';

const actions = { ...tab, ...generate, ...editing, ...saving, ...outputs };
type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
