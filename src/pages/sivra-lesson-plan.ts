import { AppSettings } from '../admin/locks';
import { startWeeklyPlan } from '../documents/sivra-lesson-plan';
import { followRestoredFields } from './kit/restored-fields';
import { startPage } from './kit/start';

followRestoredFields();
void startPage(() => {
  startWeeklyPlan();
  void AppSettings.init();
});
