import { publish } from '../../core/page';
import * as groups from './groups';

const { startGroups, ...actions } = groups;
type Actions = typeof actions;
declare module '../../core/page' {
  interface PageOperations extends Actions {}
}

publish(actions);

export { startGroups };
