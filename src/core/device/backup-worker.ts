/*
 * Queues each posted write for the indexed store, and closes itself if that cannot open.
 */
import { openBackup, queueWrite, type Write } from './backup-store';

self.onmessage = ({ data }: MessageEvent<Write>) => queueWrite(...data);

openBackup().then(
  () => self.postMessage('ready'),
  () => self.close(),
);
