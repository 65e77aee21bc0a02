import { vi } from 'vitest';
import { find } from '../testing/screen';
import '../core';
import '../ui';
import { listenForActions } from '../core/actions';
import { loadAllData } from '../core/class-data/load-data';
import { publish } from '../core/page';
import { storage } from '../core/store';
import type { Row } from '../domain/basics/wire';
import type { Lesson } from '../domain/lessons/lesson';
import markup from '../pages/classroom/screens.html?markup&page=teacher-dashboard';
import { showScreen, until } from '../testing/screen';
import '.';

listenForActions();
publish({ loadAllData, updateDashboardStats: () => {} });

const said = vi.spyOn(window, 'alert').mockImplementation(() => {});
export const asked = vi.spyOn(window, 'confirm').mockReturnValue(true);

/** For the dates of lessons that are yet to be given. */
export const nextYear = new Date().getFullYear() + 1;

let made = 0;

/** The screens of a teacher of their own, on the real platform. */
export async function signInTeacher(): Promise<void> {
  const email = `lessons-${Date.now()}-${++made}@school.ph`;
  const init = { method: 'POST', body: JSON.stringify({ email, name: 'Ana Cruz' }) };
  const { teacher } = await (await fetch('/api/teachers', init)).json();
  storage.currentTeacher = { id: teacher.id, email, name: 'Ana Cruz' };
  Object.assign(storage, { lessons: [], results: [], students: [] });
  showScreen(markup);
  said.mockClear();
}

export const press = (selector: string): void => find(selector).click();

/** What the last message box said. */
export const lastAlert = (): string => String(said.mock.lastCall?.[0] ?? '');

export const saysNext = (words: string): Promise<unknown> => until(() => lastAlert().includes(words));

/** The teacher's lessons as another device would get them. */
export async function storedLessons(): Promise<Row[]> {
  return (await (await fetch(`/api/lessons?teacher_id=${storage.currentTeacher!.id}`)).json()).lessons;
}

export async function onlyLesson(): Promise<Lesson> {
  await loadAllData(true);
  return storage.lessons[0];
}

/** Lets requests of one kind fail; `after` the platform has done what was asked, or before. */
export function dropRequests(method: string, after = false): () => void {
  const real = window.fetch;
  const spy = vi.spyOn(window, 'fetch').mockImplementation(async (input, init) => {
    if ((init?.method ?? 'GET') !== method) return real(input, init);
    if (after) await real(input, init);
    throw new TypeError('Failed to fetch');
  });
  return () => spy.mockRestore();
}
