import { AppSettings } from '../admin/locks';
import { startWeeklyPlan } from '../documents/weekly';
import { startPage } from './kit/start';

void startPage(() => {
  startWeeklyPlan();
  void AppSettings.init();
});
