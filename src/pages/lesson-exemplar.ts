import { AppSettings } from '../admin/locks';
import { startAssistant } from '../assistant';
import { startExemplar } from '../documents/exemplar';
import { startPage } from './kit/start';

void startPage(() => {
  startExemplar();
  startAssistant();
  void AppSettings.init();
});
