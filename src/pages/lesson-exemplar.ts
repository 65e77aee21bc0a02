import { AppSettings } from '../admin/locks';
import { startAssistant } from '../assistant';
import { startExemplar } from '../documents/exemplar';
import { startPage } from './kit/start';

// A page restored from the back/forward cache would show an old history and an old key.
addEventListener('pageshow', ({ persisted }) => persisted && location.reload());

void startPage(() => {
  startExemplar();
  startAssistant();
  void AppSettings.init();
});
