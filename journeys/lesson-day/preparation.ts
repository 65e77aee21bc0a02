/*
 * Drives a teacher's dashboard to set the stage for the lesson: publishes it, and enters students
 * one by one through the dialog or many at once through the Excel template. Each function ends by
 * waiting until the new code or row shows, so a caller may go on at once. publishLesson and
 * addStudent open their own section; importStudents opens none and needs a page that already
 * offers the template.
 */
import { readFile } from 'node:fs/promises';
import { read, utils, write } from '@e965/xlsx';
import type { Page } from 'playwright-core';
import { choose } from '../teacher';
import { CODE, PAGES, VIDEO } from './lesson';
import type { Student } from './students';

const XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
const DAY_MS = 86_400_000;

/** As the field for a date and time wants it. */
const inDays = (days: number) => new Date(Date.now() + days * DAY_MS).toISOString().slice(0, 16);

export async function publishLesson(page: Page): Promise<void> {
  await choose(page, 'Lessons');
  await page.getByRole('button', { name: 'Create Lesson' }).click();
  const editor = page.getByRole('dialog', { name: 'Create New Lesson' });
  await editor.getByLabel('Lesson Title').fill('Our country');
  await editor.getByLabel('Subject').fill('Araling Panlipunan');
  await editor.getByLabel('Unique Lesson Code').fill(CODE);
  // A day back and a week ahead keep the lesson open now. inDays writes UTC while such a field is
  // read as local time, and the margin of a day outweighs that difference.
  await editor.getByLabel('Start Date & Time').fill(inDays(-1));
  await editor.getByLabel('End Date & Time').fill(inDays(7));
  await editor.getByRole('button', { name: 'Add Video' }).click();
  await editor.getByLabel('Video Title').fill('A journey through the islands');
  await editor.getByLabel('YouTube Video URL or ID').fill(`https://youtu.be/${VIDEO}`);
  // The outer entries() adds the index: the first type uses the page the editor starts with, and
  // the six after it press Add Page.
  for (const [index, [type, text]] of Object.entries(PAGES).entries()) {
    if (index) await editor.getByRole('button', { name: 'Add Page' }).click();
    await editor.getByLabel('Select Assessment Type').filter({ visible: true }).selectOption(type);
    await editor.getByRole('textbox', { name: `${type} Questions` }).fill(text);
  }
  await editor.getByRole('button', { name: 'Publish Lesson' }).click();
  await page.getByText(`CODE: ${CODE}`).waitFor();
}

export async function addStudent(page: Page, { username, name }: Student): Promise<void> {
  await choose(page, 'Students');
  await page.getByRole('button', { name: 'Add Student' }).click();
  const dialog = page.getByRole('dialog', { name: 'Add Student' });
  await dialog.getByLabel('Username').fill(username);
  await dialog.getByLabel('Full Name').fill(name);
  await dialog.getByLabel('Grade Level').selectOption('Grade 7');
  await dialog.getByLabel('Section').fill('Narra');
  await dialog.getByRole('button', { name: 'Add Student' }).click();
  await page.getByRole('row', { name }).waitFor();
}

/** Fills in the template that the page offers, and imports it. */
export async function importStudents(page: Page, students: Student[]): Promise<void> {
  // Listening starts before the click, or a quick download could be over before anyone waits for
  // it.
  const downloaded = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Download Template' }).click();
  const workbook = read(await readFile(await (await downloaded).path()));
  const rows = students.map(({ username, name }) => [username, name, 'Grade 7', 'Narra', '']);
  // Row 1 keeps the template's headings: the first student lands in A2, the second in A3.
  utils.sheet_add_aoa(workbook.Sheets[workbook.SheetNames[0]], rows, { origin: 'A2' });
  await page.getByLabel('Import Excel').setInputFiles({
    name: 'Grade 7 - Narra.xlsx',
    mimeType: XLSX,
    buffer: write(workbook, { type: 'buffer' }),
  });
  for (const { name } of students) await page.getByRole('row', { name }).waitFor();
}
