import { vi } from 'vitest';
import '../core';
import '../ui';
import '../core/class-data';
import '../lessons';
import '.';
import { page, publish } from '../core/page';
import { storage } from '../core/store';
import type { Lesson } from '../domain/lessons/lesson';
import type { QuestionPage } from '../domain/question-format/question';
import markup from '../pages/classroom/screens.html?markup&page=teacher-dashboard';
import { newClassroom } from '../testing/classroom';
import { showScreen, until } from '../testing/screen';

/** A class of its own on the real platform, with its teacher at the dashboard. */
export async function openDashboard(pages: QuestionPage[], fields: Partial<Lesson> = {}) {
  const room = await newClassroom(pages, fields);
  publish({ showLanding: vi.fn() });
  page.dashboardSync.stop();
  // A load that the last test has left behind would stand in for this one.
  await until(() => !storage.isLoading);
  showScreen(markup);
  document.getElementById('teacher-dashboard-page')!.classList.add('active');
  const id = room.student.teacherId as number;
  storage.currentTeacher = { id, email: `ana${id}@school.ph`, name: 'Ana' };
  await page.loadAllData(true);
  return room;
}

/** Answers the browser's own dialogs with yes and keeps what they said. */
export function answerDialogs(): string[] {
  const said: string[] = [];
  vi.spyOn(window, 'alert').mockImplementation(text => void said.push(String(text)));
  vi.spyOn(window, 'confirm').mockImplementation(text => {
    said.push(String(text));
    return true;
  });
  return said;
}

export const textOf = (element: Element | null | undefined): string =>
  element?.textContent?.replace(/\s+/g, ' ').trim() ?? '';

export const rowsOf = (tableId: string): string[] =>
  [...document.querySelectorAll(`#${tableId} tr`)].map(row => textOf(row));
