import { readKey, writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { setShown, updateElementText } from '../../ui/elements';
import { getEl } from '../elements';
import { state } from '../state';

const MAX_GOOGLE_DEFAULT_REQUESTS = 1500;

/** With the system's key, in one UTC day. The number only advises: nothing is refused when it is full. */
let requests = 0;

const getTodayKey = () => new Date().toISOString().slice(0, 10);

function setRequests(count: number): void {
  requests = Math.min(MAX_GOOGLE_DEFAULT_REQUESTS, count);
  writeKey('localStorage', TEACHER_KEYS.pptGoogleRequests, String(requests));
  writeKey('localStorage', TEACHER_KEYS.pptGoogleRequestsDate, getTodayKey());
}

export function loadGoogleDefaultRequests(): void {
  if (readKey('localStorage', TEACHER_KEYS.pptGoogleRequestsDate) !== getTodayKey()) setRequests(0);
  else requests = Number.parseInt(readKey('localStorage', TEACHER_KEYS.pptGoogleRequests) ?? '', 10) || 0;
}

function updateGoogleDefaultUsageUI(): void {
  const limit = MAX_GOOGLE_DEFAULT_REQUESTS;
  const percent = Math.round((requests / limit) * 100);
  setShown('ppt-google-default-usage', state.aiProvider === 'google-default');
  updateElementText(
    'ppt-google-default-usage-text',
    `${requests.toLocaleString()} / ${limit.toLocaleString()} (${percent}%)`,
  );
  const bar = getEl('ppt-google-default-usage-bar');
  if (bar) {
    bar.style.width = `${percent}%`;
    bar.style.background = percent === 100 ? '#dc2626' : percent >= 80 ? '#f59e0b' : '#4f46e5';
  }
  const message = getEl('ppt-google-default-usage-msg');
  if (!message) return;
  message.hidden = percent < 80;
  message.className = `notice ${requests === limit ? 'danger' : 'warn'}`;
  message.textContent = message.hidden
    ? ''
    : requests === limit
      ? 'System default Google API key daily request limit reached. Switch to My API Key.'
      : 'System default Google API key requests are almost used up. Consider switching to My API Key.';
}

export function countRequest(provider: string): void {
  if (provider !== 'google-default') return;
  // The page may have been open since yesterday, or another tab have counted too.
  loadGoogleDefaultRequests();
  setRequests(requests + 1);
  updateGoogleDefaultUsageUI();
}

export function markGoogleDefaultRequestsExhausted(): void {
  setRequests(MAX_GOOGLE_DEFAULT_REQUESTS);
  updateGoogleDefaultUsageUI();
}

export const isWorkersDailyLimit = (message: string): boolean => /4006|daily free allocation/i.test(message);

/** The free use ends with the UTC day, which is told in the teacher's own time. */
export function workersLimitMessage(): string {
  const reset = new Date(new Date().setUTCHours(24, 0, 0, 0)).toLocaleString(undefined, {
    weekday: 'short',
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
    timeZoneName: 'short',
  });
  return `Cloudflare Workers AI daily free neurons have been used up. Quota resets ${reset}.`;
}
