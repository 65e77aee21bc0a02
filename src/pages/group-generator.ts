import { startGroups } from '../tools/groups';
import { startPage } from './kit/start';

void startPage(startGroups);
