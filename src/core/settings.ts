import { OUTSIDE_SERVICES } from '../domain/outside-services';

/** What a deployment chooses. Read when the pages are built; see the README for their names. */
const env = import.meta.env;

/** The base of a service, to which callers add a path with its slash. */
const baseOf = (address: string): string => address.replace(/\/+$/, '');

export const APP_RELEASE = '3.0.188';
export const APP_VERSION = `v=${APP_RELEASE}`;

/** The REST API inside the native phone wrapper, where the page has no server of its own. */
const WRAPPER_API_BASE: string = env.VITE_WRAPPER_API_BASE ?? '';

/** The hosted auth and database service. Without a setting, the server that brought the page offers it. */
export const SUPABASE_URL: string = baseOf(env.VITE_SUPABASE_URL || location.origin);
export const SUPABASE_ANON_KEY: string = env.VITE_SUPABASE_ANON_KEY || 'local';

/** Where the notice page of a lesson exemplar sends inquiries; without them it names nobody. */
export const EXEMPLAR_CONTACT_PHONES: string = env.VITE_EXEMPLAR_CONTACT_PHONES ?? '';
export const EXEMPLAR_CONTACT_EMAIL: string = env.VITE_EXEMPLAR_CONTACT_EMAIL ?? '';

/** Where e-mail links lead back to. */
export const SITE_URL: string = env.VITE_SITE_URL || location.origin;

/** The AI service's pricing page; without it the quota dialog has no link. */
export const AI_PRICING_URL: string = env.VITE_AI_PRICING_URL ?? '';

/** The server that the assistant asks when our own fails; without it there is no second try. */
export const PRODUCTION_ORIGIN: string = env.VITE_PRODUCTION_ORIGIN ?? '';

/** Where a teacher gets a key of their own. */
export const GEMINI_KEY_PAGE_URL: string =
  env.VITE_GEMINI_KEY_PAGE_URL ?? 'https://aistudio.google.com/app/apikey';
export const GROQ_KEY_PAGE_URL: string = env.VITE_GROQ_KEY_PAGE_URL ?? 'https://console.groq.com/keys';

/** The AI service that the quiz generator calls with the teacher's key, and its model. Services shut models down. */
export const GEMINI_BASE = baseOf(env.VITE_GEMINI_BASE || OUTSIDE_SERVICES.VITE_GEMINI_BASE);
export const GEMINI_MODEL: string = env.VITE_GEMINI_MODEL || 'gemini-flash-latest';

/** What the ads switch blocks besides `.ad-container`, as JSON; see `admin/locks/block-ads.ts`. */
export const AD_BLOCK: string = env.VITE_AD_BLOCK || '{}';

/** The accounts that the administrator's deletions spare, where the platform names none. */
export const KEPT_EMAIL: string = env.VITE_KEPT_EMAIL ?? '';
export const DEMO_EMAIL: string = env.VITE_DEMO_EMAIL ?? '';

/** The outside image service, without and with the teacher's key, and where to get that key. */
export const IMAGE_SERVICE_URL = baseOf(
  env.VITE_IMAGE_SERVICE_URL || OUTSIDE_SERVICES.VITE_IMAGE_SERVICE_URL,
);
export const IMAGE_SERVICE_KEYED_URL = baseOf(
  env.VITE_IMAGE_SERVICE_KEYED_URL || OUTSIDE_SERVICES.VITE_IMAGE_SERVICE_KEYED_URL,
);
export const IMAGE_SERVICE_SIGNUP_URL: string = env.VITE_IMAGE_SERVICE_SIGNUP_URL ?? '';

/** Ad-redirect hosts that a generator page neither opens nor frames, separated by commas. */
export const BLOCKED_DOMAINS: string = env.VITE_BLOCKED_HOSTS ?? '';

function insideWrapper(): boolean {
  return (
    'Capacitor' in window ||
    location.protocol === 'capacitor:' ||
    (location.protocol === 'https:' && location.hostname === 'localhost' && !location.port)
  );
}

function apiBase(): string {
  if (env.VITE_API_BASE) return env.VITE_API_BASE;
  if (insideWrapper() && WRAPPER_API_BASE) return WRAPPER_API_BASE;
  const local = location.hostname === 'localhost' || location.hostname === '127.0.0.1';
  return location.protocol === 'http:' && !local ? `https://${location.host}/api` : '/api';
}

export const API_BASE_URL = baseOf(apiBase());
