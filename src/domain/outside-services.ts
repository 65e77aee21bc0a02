/**
 * Where the services live that the pages call with a teacher's own key, by the setting that names another address.
 * They are no part of the platform: a request for them that went to a school's own server would leave the key in
 * its log.
 */
export const OUTSIDE_SERVICES = {
  VITE_GEMINI_BASE: 'https://generativelanguage.googleapis.com',
  VITE_IMAGE_SERVICE_URL: 'https://image.pollinations.ai',
  VITE_IMAGE_SERVICE_KEYED_URL: 'https://gen.pollinations.ai',
};
