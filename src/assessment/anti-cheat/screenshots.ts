import { wipeClipboard } from './clipboard';
import type { Watch } from './watch';

type Key = Pick<KeyboardEvent, 'key' | 'code' | 'keyCode' | 'metaKey' | 'ctrlKey' | 'shiftKey' | 'altKey'>;

/** The screenshot shortcuts that a page gets to see, in the words of the log. */
export function screenshotBy(event: Key): string | undefined {
  const { code, keyCode, metaKey, ctrlKey, shiftKey, altKey } = event;
  const key = (event.key ?? '').toLowerCase();
  if (['printscreen', 'snapshot', 'print'].includes(key) || code === 'PrintScreen' || keyCode === 44) {
    return 'Print Screen (PrtScn) key detected';
  }
  const isShortcut = /^(Digit[3-6]|KeyS)$/.test(code) || /^[3-6#$%^s]$/.test(key);
  if ((metaKey || ctrlKey) && shiftKey && isShortcut) {
    const trigger = code ? code.replace(/^(Digit|Key)/, '') : event.key;
    return `Screenshot shortcut detected (${metaKey ? 'Cmd' : 'Ctrl'} + Shift + ${trigger})`;
  }
  if (altKey && (code === 'KeyG' || key === 'g')) {
    return 'Screen recording / game bar capture shortcut detected';
  }
}

let currentWatch: Watch | undefined;

/** The browser's own request stays behind ours for good; outside an assessment it is passed on. */
function guardCapture(): void {
  const devices = navigator.mediaDevices;
  const capture = devices?.getDisplayMedia;
  if (!capture) return;
  devices.getDisplayMedia = async (...options) => {
    if (!currentWatch || currentWatch.signal.aborted) return capture.apply(devices, options);
    currentWatch.record('SCREENSHOT', 'Screen recording / screen capture API invoked');
    throw new Error('Screen capture is not permitted during assessment');
  };
}

/** Some systems send a screenshot key only as it comes up, so both ways are heard. */
export function addScreenshotDetection(watch: Watch): void {
  if (!currentWatch) guardCapture();
  currentWatch = watch;
  const handleKey = (event: KeyboardEvent) => {
    const details = screenshotBy(event);
    if (!details) return;
    event.preventDefault();
    wipeClipboard();
    watch.record('SCREENSHOT', details);
  };
  window.addEventListener('keydown', handleKey, { signal: watch.signal, capture: true });
  window.addEventListener('keyup', handleKey, { signal: watch.signal, capture: true });
}
