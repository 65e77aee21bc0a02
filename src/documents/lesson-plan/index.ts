import './plan.css';
import './tab.css';
import { publish } from '../../core/page';
import { lpCancelSectionEdit, lpEditSection, lpSaveSectionEdit } from './editing';
import * as generate from './generate';
import * as outputs from './outputs';
import * as saving from './saving';
import * as tab from './tab';

/** The dashboard's tab for lesson plans. The weekly plan is a page of its own, `sivra-lesson-plan`. */
const actions = {
  ...tab,
  ...generate,
  ...saving,
  ...outputs,
  lpEditSection,
  lpSaveSectionEdit,
  lpCancelSectionEdit,
};
type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);
