import { publish } from '../../core/page';
import * as rubrics from './rubrics';

const { startRubrics, ...actions } = rubrics;
type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);

export { startRubrics };
