import { startGroups } from '../tools/groups';
import { followRestoredFields } from './kit/restored-fields';
import { startPage } from './kit/start';

followRestoredFields();
void startPage(startGroups);
