/*
 * Publishes the functions of `groups` for the page, and exports `startGroups` separately.
 */
import { publish } from '../../core/page';
import * as groups from './groups';

const { startGroups, ...actions } = groups;
publish(actions);

export { startGroups };
