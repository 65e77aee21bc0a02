import { AppSettings } from '../admin/locks';
import { startAssistant } from '../assistant';
import { startExemplar } from '../documents/exemplar';
import { followRestoredFields } from './kit/restored-fields';
import { startPage } from './kit/start';

followRestoredFields();
void startPage(() => {
  startExemplar();
  startAssistant();
  void AppSettings.init();
});
