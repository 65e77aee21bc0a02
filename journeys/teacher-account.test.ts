import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { chromium as installed } from '../build/chromium';
import { type Platform, startPlatform } from '../platform/start';

let platform: Platform;
let browser: Browser;

beforeAll(async () => {
  platform = await startPlatform({ empty: true, test: true, pages: 'built' });
  browser = await chromium.launch({ executablePath: installed() });
});

afterAll(async () => {
  await browser?.close();
  await platform?.close();
});

const email = 'ana.cruz@school.ph';
const teacherName = '#teacher-name-display';

async function signIn(page: Page, password: string): Promise<void> {
  await page.fill('#teacher-username', email);
  await page.fill('#teacher-password', password);
  await page.click('#teacher-login-form [type=submit]');
}

async function openLastMail(page: Page): Promise<void> {
  await page.goto(`${platform.url}/mailbox`);
  await page.click('article a');
}

test('a teacher registers, confirms, corrects the profile, and gets in again after forgetting the password', async () => {
  const context = await browser.newContext({ viewport: { width: 360, height: 740 } });
  const page = await context.newPage();
  const logs: string[] = [];
  page.on('console', message => logs.push(message.text()));

  await page.goto(`${platform.url}/teacher-dashboard`);
  await page.click('text=Create Account');
  await page.fill('#register-email', ' Ana.Cruz@School.ph ');
  await page.fill('#register-firstname', 'Ana');
  await page.fill('#register-mi', 'b');
  await page.fill('#register-lastname', 'Krus');
  await page.fill('#register-school', 'Rizal High Scool');
  await page.selectOption('#register-school-type', 'Public');
  await page.fill('#register-password', 'first secret');
  await page.fill('#register-confirm-password', 'first secret');
  await page.click('#teacher-register-form [type=submit]');
  await page.waitForSelector('text=Account Created Successfully!');
  await page.waitForSelector(`#teacher-login-note >> text=${email}`);

  await openLastMail(page);
  await page.waitForSelector('text=Email verified successfully! You can now login.');
  expect(page.url()).toBe(`${platform.url}/`);

  await signIn(page, 'first secret');
  await expect.poll(() => page.textContent(teacherName)).toBe('Ana B. Krus');
  await page.waitForSelector('#teacher-dashboard-page.active');
  const id = await page.evaluate('storage.currentTeacher.id');

  await page.evaluate('openAccountModal()');
  await page.click('text=Edit Profile');
  await page.fill('#edit-last-name', 'Cruz');
  await page.fill('#edit-school', 'Rizal High School');
  await page.click('text=Save Changes');
  await page.waitForSelector('text=Account information updated successfully!');

  await page.evaluate('openAccountModal()');
  await page.click('#account-modal >> text=Change Password');
  await page.fill('#change-current-password', 'first secret');
  await page.fill('#change-new-password', 'second secret');
  await page.fill('#change-confirm-password', 'second secret');
  await page.click('#change-password-form [type=submit]');
  await page.waitForSelector('text=Password changed successfully!');

  await page.evaluate('teacherLogout()');
  await page.waitForURL(`${platform.url}/`);
  await page.click('text=Teacher Dashboard');
  await signIn(page, 'second secret');
  await expect.poll(() => page.textContent(teacherName)).toBe('Ana B Cruz');
  expect(await page.evaluate('storage.currentTeacher')).toMatchObject({ id, school: 'Rizal High School' });

  await page.evaluate('teacherLogout()');
  await page.waitForURL(`${platform.url}/`);
  await page.goto(`${platform.url}/teacher-dashboard`);
  await page.click('text=Forgot Password?');
  await page.fill('#reset-email', email);
  await page.click('text=Send Reset Link');
  await page.waitForSelector('text=Password reset email sent!');

  await openLastMail(page);
  await page.fill('#new-password', 'third secret');
  await page.fill('#confirm-new-password', 'third secret');
  expect(page.url()).toBe(`${platform.url}/`);
  await page.click('text=Update Password');
  await page.waitForSelector('#teacher-login-page.active');
  await signIn(page, 'third secret');
  await expect.poll(() => page.textContent(teacherName)).toBe('Ana B Cruz');

  expect(logs.join('\n')).not.toMatch(/access_token|refresh_token|secret/);
  await context.close();
});

test('a teacher gets in without the hosted service, and leaves nothing in any tab', async () => {
  const context = await browser.newContext();
  const page = await context.newPage();
  await context.route('**/auth/v1/token*', route => route.abort());
  await page.goto(`${platform.url}/teacher-dashboard`);

  await signIn(page, 'wrong');
  const error = 'Network error. Please check your internet connection and try again.';
  await page.waitForSelector(`#teacher-login-error >> text=${error}`);
  await signIn(page, 'third secret');
  await page.waitForSelector('#teacher-dashboard-page.active');
  await page.evaluate('teacherLogout()');
  await page.waitForURL(`${platform.url}/`);

  await context.unroute('**/auth/v1/token*');
  await page.click('text=Teacher Dashboard');
  await signIn(page, 'third secret');
  await page.waitForSelector('#teacher-dashboard-page.active');
  const other = await context.newPage();
  await other.goto(`${platform.url}/teacher-dashboard`);
  await other.waitForSelector('#teacher-dashboard-page.active');

  await page.click('#teacher-dashboard-page >> text=Logout');
  await page.waitForURL(`${platform.url}/`);
  await other.waitForURL(`${platform.url}/`);
  await page.goBack();
  await page.waitForSelector('#teacher-login-page.active');
  expect(await page.textContent(teacherName)).toBe('');
  expect(await page.evaluate('JSON.stringify(localStorage)')).not.toContain('token');
  await context.close();
});
