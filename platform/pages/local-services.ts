/** What the local platform offers itself. Pages that named another one would read and change its records. */
const PLATFORM = {
  VITE_API_BASE: '/api',
  VITE_SUPABASE_URL: '',
  VITE_SUPABASE_ANON_KEY: '',
  VITE_SITE_URL: '',
  VITE_PRODUCTION_ORIGIN: '',
};

/** What it imitates, unless a real service is named. */
const SAMPLES = {
  VITE_GEMINI_BASE: '/',
  VITE_IMAGE_SERVICE_URL: '/image-service',
  VITE_IMAGE_SERVICE_KEYED_URL: '/image-service',
};

/** Sets the addresses that pages are made with, in this process: Vite takes them from the environment. */
export function useLocalServices(): void {
  Object.assign(process.env, { ...SAMPLES, ...process.env, ...PLATFORM });
}
