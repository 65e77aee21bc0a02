/*
 * Starts the presentation page. The redirect guard and the watch on restored fields come before
 * the set-up, which opens the generator through the shared `page` object.
 */
import '../presentations';
import '../ui/dialogs/quota-dialog';
import { AppSettings } from '../admin/locks';
import { startAssistant } from '../assistant';
import { page } from '../core/page';
import { guardAgainstAdRedirects } from '../ui/popup-guard';
import { followRestoredFields } from './kit/restored-fields';
import { startTool } from './kit/start-tool';

guardAgainstAdRedirects();

followRestoredFields();
startTool(() => {
  page.pptOpenGenerator();
  startAssistant();
  void AppSettings.init();
});
