/*
 * Starts the weekly plan's page, following restored fields before the set-up begins the plan and
 * the settings.
 */
import { AppSettings } from '../admin/locks';
import { startWeeklyPlan } from '../documents/sivra-lesson-plan';
import { followRestoredFields } from './kit/restored-fields';
import { startTool } from './kit/start-tool';

followRestoredFields();
startTool(() => {
  startWeeklyPlan();
  void AppSettings.init();
});
