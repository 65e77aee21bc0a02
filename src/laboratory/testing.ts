import { vi } from 'vitest';
import { storage } from '../core/store';
import type { Row } from '../domain/basics/wire';
import { find, showScreen, type, until } from '../testing/screen';
import '.';
import { lab } from './facade';
import { state } from './state';

const realFetch = window.fetch.bind(window);

export const said = vi.spyOn(window, 'alert').mockImplementation(() => {});
export const asked = vi.spyOn(window, 'confirm');

/** The page's requests to the platform, as "METHOD resource". */
export const requests: string[] = [];

type Fault = number | 'cut' | 'html' | 'denied' | 'lost' | Promise<unknown>;
/**
 * What happens to requests by "METHOD resource": a status, no connection, a page, status 200 without
 * success, a reply lost after the platform has acted, or waiting for a promise.
 */
export const faults = new Map<string, Fault>();

// The platform's own switches would also hit the test files that run beside this one.
vi.spyOn(window, 'fetch').mockImplementation(async (address, options) => {
  const request = `${options?.method ?? 'GET'} ${/\/api\/([^?]+)/.exec(String(address))?.[1]}`;
  requests.push(request);
  const fault = faults.get(request);
  if (fault === 'cut') throw new TypeError('Failed to fetch');
  if (fault === 'html') return new Response('<html>Sign in to the Wi-Fi</html>');
  if (typeof fault === 'number') return new Response('{}', { status: fault });
  if (fault === 'denied') return new Response('{"success":false}');
  await fault;
  const response = await realFetch(address, options);
  if (fault === 'lost') throw new TypeError('Failed to fetch');
  return response;
});

/** Holds such requests back until the returned function is called. */
export function hold(request: string): () => void {
  let release = () => {};
  faults.set(
    request,
    new Promise<void>(done => {
      release = done;
    }),
  );
  return () => {
    faults.delete(request);
    release();
  };
}

export const ask = async (method: string, path: string, body?: object): Promise<Row> =>
  (await realFetch(`/api/${path}`, { method, body: JSON.stringify(body) })).json();

export const QUESTIONS = [
  {
    type: 'multiple-choice',
    question: 'Which <b>order</b>?',
    options: ['Trim, export', 'Export, trim'],
    answer: 'Trim, export',
    points: 2,
  },
];

/** An empty device, and on the real platform a new teacher with one student and a video-editing code. */
export async function newLaboratory() {
  const code = crypto.randomUUID().slice(0, 8).toUpperCase();
  const email = `${code}@school.ph`;
  const { teacher } = await ask('POST', 'teachers', { email, name: 'Ana Cruz' });
  const student_lrn = `s${code}`;
  await ask('POST', 'students', { username: student_lrn, fullName: '<i>Juan</i>', teacher_id: teacher.id });
  const { id } = await ask('POST', 'lab-codes', { teacher_id: teacher.id, topic_id: 'av-capcut', code });
  const entrant = { lab_code_id: id as number, student_lrn };

  localStorage.clear();
  faults.clear();
  requests.length = 0;
  said.mockClear();
  asked.mockReset().mockReturnValue(true);
  storage.currentTeacher = null;
  Object.assign(state, { labAccess: null, progress: {} });
  showScreen('<div id="mapeh-lab-root"></div><div id="mapeh-lab-portal-root"></div>');

  return {
    code,
    entrant,
    teacherId: teacher.id as number,
    async enter(): Promise<void> {
      await lab.init('mapeh-lab-portal-root');
      type('#mlab-access-code', ` ${code.toLowerCase()} `);
      type('#mlab-access-lrn', student_lrn);
      press('Enter Laboratory');
      await shows('Continue as');
      press('Continue');
      await until(() => find('.mlab-step-nav'));
    },
    async signInTeacher(): Promise<void> {
      storage.currentTeacher = { id: teacher.id, email, name: 'Ana Cruz' };
      await lab.init();
    },
    addAssessment: (questions: object[] = QUESTIONS) =>
      ask('POST', 'lab-assessments', { lab_code_id: id, title: 'Quiz', questions }),
    assessment: async () => (await ask('GET', `lab-assessments?lab_code_id=${id}`)).assessment,
    /** the positions of the steps that the platform has as complete */
    async ticks(): Promise<string> {
      const { access } = await ask('GET', `lab-access?lab_code_id=${id}&teacher_id=${teacher.id}`);
      return Object.keys(access[0].step_progress).join('');
    },
  };
}

export const textOf = (selector = 'body'): string =>
  find(selector)?.innerText.replace(/\s+/g, ' ').trim() ?? '';

export const shows = (text: string): Promise<unknown> => until(() => textOf().includes(text));

export const button = (label: string, within = 'body'): HTMLButtonElement =>
  [...document.querySelectorAll<HTMLButtonElement>(`${within} button`)].find(
    each => each.textContent?.trim() === label,
  )!;

export const press = (label: string, within?: string): void => button(label, within).click();
