import type { RestError } from './http';

/**
 * Ignores that a deletion found no record. When a reply is lost, browsers may repeat the request by themselves, and the
 * second finds nothing.
 */
export function unlessGone(error: RestError): Record<string, never> {
  if (error.status !== 404) throw error;
  return {};
}
