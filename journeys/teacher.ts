import type { Page } from 'playwright-core';
import type { School } from './school';

export interface Registration {
  email: string;
  firstName: string;
  middleInitial?: string;
  lastName: string;
  school: string;
  password: string;
}

/** From the first page to the note that a mail is on its way. */
export async function register(page: Page, url: string, teacher: Registration): Promise<void> {
  await page.goto(url);
  await page.getByRole('link', { name: 'Teacher Dashboard' }).first().click();
  await page.getByRole('button', { name: 'Create Account' }).click();
  const form = page.locator('#teacher-register-form');
  await form.getByLabel('Email Address').fill(teacher.email);
  await form.getByLabel('First Name').fill(teacher.firstName);
  await form.getByLabel('M.I.').fill(teacher.middleInitial ?? '');
  await form.getByLabel('Last Name').fill(teacher.lastName);
  await form.getByLabel('Name of School').fill(teacher.school);
  await form.getByLabel('School Type').selectOption('Public');
  await form.getByLabel('Password', { exact: true }).fill(teacher.password);
  await form.getByLabel('Confirm Password').fill(teacher.password);
  await form.getByRole('button', { name: 'Create Account' }).click();
  await page.getByText('Account Created Successfully!').waitFor();
}

/** Follows the link in the newest mail. */
export async function openLastMail(page: Page, url: string): Promise<void> {
  await page.goto(`${url}/mailbox`);
  await page.getByRole('link').first().click();
}

export async function signIn(page: Page, email: string, password: string): Promise<void> {
  const form = page.locator('#teacher-login-form');
  await form.getByLabel('Email Address').fill(email);
  await form.getByLabel('Password').fill(password);
  await form.getByRole('button', { name: 'Login' }).click();
}

/** Goes to an entry of the dashboard's menu, which phones keep behind a button. */
export async function choose(page: Page, entry: string): Promise<void> {
  await page.locator('#teacher-dashboard-page.active').waitFor();
  const menu = page.getByRole('button', { name: 'Menu', exact: true });
  if (await menu.isVisible()) await menu.click();
  await page.getByRole('navigation', { name: 'Dashboard' }).getByRole('button', { name: entry }).click();
}

/** The sample teacher, signed in on a device of her own. */
export async function openDashboard(school: School, kind: 'phone' | 'computer'): Promise<Page> {
  const page = await (await school.newDevice(kind)).newPage();
  const { email, password } = school.platform.signIns!.teacher;
  await page.goto(`${school.platform.url}/teacher-dashboard`);
  await signIn(page, email, password!);
  await page.locator('#teacher-dashboard-page.active').waitFor();
  return page;
}

/** Sends a message in the assistant's open panel. */
export async function ask(page: Page, message: string): Promise<void> {
  await page.getByLabel('Your message').fill(message);
  await page.keyboard.press('Enter');
}
