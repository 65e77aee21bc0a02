/*
 * Starts the exemplar page. Restored fields are followed first; `startTool` then runs the set-up,
 * unless the page can't be claimed.
 */
import { AppSettings } from '../admin/locks';
import { startAssistant } from '../assistant';
import { startExemplar } from '../documents/exemplar';
import { followRestoredFields } from './kit/restored-fields';
import { startTool } from './kit/start-tool';

followRestoredFields();
startTool(() => {
  startExemplar();
  startAssistant();
  void AppSettings.init();
});
