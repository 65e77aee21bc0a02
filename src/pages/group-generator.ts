/*
 * Starts the groups page, following restored fields before the tool's set-up can fill them.
 */
import { startGroups } from '../tools/groups';
import { followRestoredFields } from './kit/restored-fields';
import { startTool } from './kit/start-tool';

followRestoredFields();
startTool(startGroups);
