/*
 * Keeps two daily counts of free AI use in localStorage, each beside the UTC day it belongs to,
 * and draws the usage lines of the engine settings. One factory builds both meters. They start at
 * 0 in memory, so they have to be loaded before their counts mean anything. After a reply, the
 * charging function picks the meter by provider and adds to it; when the service itself reports
 * that its limit is reached, the meter is set to its limit instead.
 */
import { readKey, writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { findById, setShown, updateElementText } from '../../ui/elements';
import { state } from '../state';

/** The server falls back to its own Workers account, so the teacher's free neurons are never drawn on. */
const DEFAULT_WORKERS_AI_ENABLED = true;

const MAX_WORKERS_NEURONS = 10_000;
const MAX_GOOGLE_DEFAULT_REQUESTS = 1500;

const hasWorkersCredentials = () =>
  DEFAULT_WORKERS_AI_ENABLED || Boolean(state.workersAccountId && state.workersApiToken);

/**
 * toISOString gives UTC, so the first ten characters, such as 2026-03-07, change at UTC midnight
 * and not at the teacher's own.
 */
const getTodayKey = () => new Date().toISOString().slice(0, 10);

/** Free use of one UTC day. It only advises: nothing is refused when it is full. */
function dailyMeter(limit: number, countKey: string, dayKey: string) {
  return {
    limit,
    count: 0,
    // A missing or different day starts the count at 0 and stores today's date at once. A stored
    // count that is no number parses to NaN and becomes 0.
    load() {
      if (readKey('localStorage', dayKey) !== getTodayKey()) this.set(0);
      else this.count = Number.parseInt(readKey('localStorage', countKey) ?? '', 10) || 0;
    },
    /** The page may have been open since yesterday, or another tab have counted too. */
    add(amount: number) {
      this.load();
      this.set(this.count + amount);
    },
    // The cap keeps the percentage from passing 100. The day is written along with the count,
    // because load judges the count by it.
    set(count: number) {
      this.count = Math.min(limit, count);
      writeKey('localStorage', countKey, String(this.count));
      writeKey('localStorage', dayKey, getTodayKey());
    },
  };
}

const neurons = dailyMeter(
  MAX_WORKERS_NEURONS,
  TEACHER_KEYS.pptWorkersNeurons,
  TEACHER_KEYS.pptWorkersNeuronsDate,
);
const requests = dailyMeter(
  MAX_GOOGLE_DEFAULT_REQUESTS,
  TEACHER_KEYS.pptGoogleRequests,
  TEACHER_KEYS.pptGoogleRequestsDate,
);

export const loadWorkersNeurons = (): void => neurons.load();
export const loadGoogleDefaultRequests = (): void => requests.load();

export function updateWorkersUsageUI(): void {
  setShown('ppt-workers-usage', state.imageProvider === 'workers');
  const text = hasWorkersCredentials() ? 'Using your Cloudflare account' : 'Direct Cloudflare Workers AI';
  updateElementText('ppt-workers-usage-text', text);
}

function updateGoogleDefaultUsageUI(): void {
  const { count, limit } = requests;
  // Rounded: 1192 of 1500 reads 79%, and 1193 reads 80%, where the warning begins. From 1493 the
  // bar is red at 100%, but the message says that the limit is reached only when the count equals
  // it.
  const percent = Math.round((count / limit) * 100);
  setShown('ppt-google-default-usage', state.aiProvider === 'google-default');
  updateElementText(
    'ppt-google-default-usage-text',
    `${count.toLocaleString()} / ${limit.toLocaleString()} (${percent}%)`,
  );
  const bar = findById('ppt-google-default-usage-bar');
  if (bar) {
    bar.style.width = `${percent}%`;
    bar.style.background = percent === 100 ? '#dc2626' : percent >= 80 ? '#f59e0b' : '#4f46e5';
  }
  const message = findById('ppt-google-default-usage-msg');
  if (!message) return;
  message.hidden = percent < 80;
  message.className = `notice ${count === limit ? 'danger' : 'warn'}`;
  message.textContent = message.hidden
    ? ''
    : count === limit
      ? 'System default Google API key daily request limit reached. Switch to My API Key.'
      : 'System default Google API key requests are almost used up. Consider switching to My API Key.';
}

function consumeGoogleDefaultRequest(): void {
  requests.add(1);
  updateGoogleDefaultUsageUI();
}

function consumeWorkersNeurons(amount: unknown): void {
  // The amount comes from a server reply, so text, a missing field, zero and negative numbers are
  // ignored. A fraction is rounded up: 0.2 counts as 1.
  if (hasWorkersCredentials() || typeof amount !== 'number' || amount <= 0) return;
  neurons.add(Math.ceil(amount));
}

/** Counts a reply of `provider` on its meter. */
export function chargeMeters(provider: string, reply: Record<string, unknown>): void {
  if (provider === 'google-default') consumeGoogleDefaultRequest();
  if (provider === 'workers' && !reply.externalAccount) consumeWorkersNeurons(reply.neuronsUsed);
}

/**
 * The count then stays at the limit until the stored day is no longer today.
 */
export function markGoogleDefaultRequestsExhausted(): void {
  requests.set(requests.limit);
  updateGoogleDefaultUsageUI();
}

export const isWorkersDailyLimit = (message: string): boolean => /4006|daily free allocation/i.test(message);

/** The next midnight of the UTC day, in the teacher's own time. */
const getWorkersResetTime = () =>
  new Date(new Date().setUTCHours(24, 0, 0, 0)).toLocaleString(undefined, {
    weekday: 'short',
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
    timeZoneName: 'short',
  });

/** Fills the meter, and answers what to tell the teacher. */
export function markWorkersNeuronsExhausted(): string {
  if (!hasWorkersCredentials()) neurons.set(neurons.limit);
  return `Cloudflare Workers AI daily free neurons have been used up. Quota resets ${getWorkersResetTime()}.`;
}
