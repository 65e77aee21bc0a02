import { vi } from 'vitest';
import type { Row } from '../domain/basics/wire';
import { planFault } from './platform';

/** Sets a control as a person would, with the events that follow. */
export function enter(id: string, value: string): void {
  const control = document.getElementById(id) as HTMLInputElement;
  control.value = value;
  for (const type of ['input', 'change']) control.dispatchEvent(new Event(type, { bubbles: true }));
}

/** What the element shows; empty while it or anything around it is hidden. */
export function shownText(id: string): string {
  const element = document.getElementById(id)!;
  return element.closest('[hidden]') ? '' : element.innerText.trim();
}

/** The next request to an AI endpoint gets this reply. */
export const planReply = (endpoint: string, json: unknown, status = 200): Promise<void> =>
  planFault({ method: 'POST', path: `/api/${endpoint}`, status, json });

/** The list fills with the bodies of the requests to the API. */
export function watchRequests(): Row[] {
  const bodies: Row[] = [];
  const send = window.fetch;
  vi.spyOn(window, 'fetch').mockImplementation((address, options) => {
    if (String(address).startsWith('/api/') && options?.body) bodies.push(JSON.parse(options.body as string));
    return send(address, options);
  });
  return bodies;
}
