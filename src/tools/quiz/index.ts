import { publish } from '../../core/page';
import { qgRemoveFile } from './attachments';
import * as quiz from './quiz';

const { startQuiz, ...controls } = quiz;
const actions = { ...controls, qgRemoveFile };
type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);

export { startQuiz };
