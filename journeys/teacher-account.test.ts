/*
 * Takes a teacher's account through its whole life in a real browser: registration, confirmation
 * by mail, profile and password changes, a reset, and signing in and out over one or more tabs.
 * The tests share one school that starts empty, and the second signs in with the account and the
 * password the first one leaves behind, so it can't run alone or earlier. The last needs no
 * account, since its form is refused before one exists.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openSchool } from './school';
import { choose, openLastMail, register, signIn } from './teacher';

const school = openSchool({ empty: true });

/**
 * Registration types this address with capitals and spaces around it. Later sign-ins use this
 * plain form, so they also show that both lead to one account.
 */
const email = 'ana.cruz@school.ph';
const teacherName = '#teacher-name-display';

/** Leads back to the first page. */
async function logout(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Logout' }).click();
  // Waiting for the address keeps the next step from clicking or navigating while the page is
  // still leaving the dashboard.
  await page.waitForURL(`${school.platform.url}/`);
}

test('a teacher registers, confirms, corrects the profile, and gets in again after forgetting the password', async () => {
  const { url } = school.platform;
  const page = await (await school.newDevice('phone')).newPage();
  const logs: string[] = [];
  // Listening starts before the first page is opened, so the check at the end covers registration,
  // both mail links and all sign-ins of this test.
  page.on('console', message => logs.push(message.text()));

  // The small "b" has to come back as "B.", and the misspelt last name and school are what the
  // profile edit corrects later.
  await register(page, url, {
    email: ' Ana.Cruz@School.ph ',
    firstName: 'Ana',
    middleInitial: 'b',
    lastName: 'Krus',
    school: 'Rizal High Scool',
    password: 'first secret',
  });
  await page.waitForSelector(`#teacher-login-note >> text=${email}`);

  await openLastMail(page, url);
  await page.waitForSelector('text=Email verified successfully! You can now login.');
  expect(page.url()).toBe(`${url}/`);

  await signIn(page, email, 'first secret');
  await expect.poll(() => page.textContent(teacherName)).toBe('Ana B. Krus');
  await choose(page, 'Account');
  // The id is kept to show after the next sign-in that the edits changed this same account. The
  // string runs inside the page, where storage is a global.
  const id = await page.evaluate('storage.currentTeacher.id');
  await page.click('text=Edit Profile');
  await page.fill('#edit-last-name', 'Cruz');
  await page.fill('#edit-school', 'Rizal High School');
  await page.click('text=Save Changes');
  await page.waitForSelector('text=Account information updated successfully!');

  await choose(page, 'Account');
  await page.click('#account-modal >> text=Change Password');
  await page.fill('#change-current-password', 'first secret');
  await page.fill('#change-new-password', 'second secret');
  await page.fill('#change-confirm-password', 'second secret');
  await page.click('#change-password-form [type=submit]');
  await page.waitForSelector('text=Password changed successfully!');

  await logout(page);
  await page.getByRole('link', { name: 'Teacher Dashboard' }).first().click();
  await signIn(page, email, 'second secret');
  await expect.poll(() => page.textContent(teacherName)).toBe('Ana B. Cruz');
  expect(await page.evaluate('storage.currentTeacher')).toMatchObject({ id, school: 'Rizal High School' });

  await logout(page);
  await page.goto(`${url}/teacher-dashboard`);
  await page.click('text=Forgot Password?');
  await page.fill('#reset-email', email);
  await page.click('text=Send Reset Link');
  await page.waitForSelector('text=Password reset email sent!');

  // The mailbox helper follows the first link it finds, so the message that the reset mail was
  // sent is awaited first. Otherwise the registration mail could still be the newest.
  await openLastMail(page, url);
  await page.locator('#update-password-modal.active').waitFor();
  // After a reload the form must still be usable and the address bare, so the reset can't depend
  // on anything left in the link.
  await page.reload();
  await page.fill('#new-password', 'third secret');
  await page.fill('#confirm-new-password', 'third secret');
  expect(page.url()).toBe(`${url}/`);
  await page.click('text=Update Password');
  await page.waitForSelector('#teacher-login-page.active');
  await signIn(page, email, 'third secret');
  await expect.poll(() => page.textContent(teacherName)).toBe('Ana B. Cruz');

  // All three passwords contain "secret", so this one pattern catches each of them as well as the
  // tokens.
  expect(logs.join('\n')).not.toMatch(/access_token|refresh_token|secret/);
  await page.context().close();
});

test('a teacher gets in without the hosted service, and leaves nothing in any tab', async () => {
  const { url } = school.platform;
  const device = await school.newDevice('computer');
  const page = await device.newPage();
  // The route belongs to the device, so it holds for all its tabs. With the request for a token
  // cut off, a wrong password gives the network message while the right one still opens the
  // dashboard.
  await device.route('**/auth/v1/token*', route => route.abort());
  await page.goto(`${url}/teacher-dashboard`);

  await signIn(page, email, 'wrong');
  const error = 'Network error. Please check your internet connection and try again.';
  await page.waitForSelector(`#teacher-login-error >> text=${error}`);
  await signIn(page, email, 'third secret');
  await page.waitForSelector('#teacher-dashboard-page.active');
  await logout(page);

  await device.unroute('**/auth/v1/token*');
  await page.getByRole('link', { name: 'Teacher Dashboard' }).first().click();
  await signIn(page, email, 'third secret');
  await page.waitForSelector('#teacher-dashboard-page.active');
  // This tab never signs in: it finds the dashboard open through what the two tabs of a device
  // share.
  const other = await device.newPage();
  await other.goto(`${url}/teacher-dashboard`);
  await other.waitForSelector('#teacher-dashboard-page.active');

  await logout(page);
  await other.waitForURL(`${url}/`);
  // Going back must not bring up the dashboard as it was before the logout, hence the check for
  // the login page and an empty name.
  await page.goBack();
  await page.waitForSelector('#teacher-login-page.active');
  expect(await page.textContent(teacherName)).toBe('');
  expect(await page.evaluate('JSON.stringify(localStorage)')).not.toContain('token');
  await device.close();
});

test('a refused registration says why in view, also on a computer', async () => {
  const page = await school.open('teacher-dashboard');
  await page.getByRole('button', { name: 'Create Account' }).click();
  const form = page.locator('#teacher-register-form');
  await form.getByLabel('Email Address').fill('ana@example.com');
  for (const label of ['First Name', 'Last Name', 'Name of School']) await form.getByLabel(label).fill('Ana');
  await form.getByLabel('School Type').selectOption('Public');
  await form.getByLabel('Password', { exact: true }).fill('secret12');
  await form.getByLabel('Confirm Password').fill('secret13');
  // The button stands at the window's lower edge, and the message comes below it.
  const submit = form.getByRole('button', { name: 'Create Account' });
  // With the button's bottom at 900 and a window 720 high, this scrolls down by 180. Enter is then
  // pressed in the field filled last, because a click could scroll the page itself.
  await submit.evaluate(button => scrollBy(0, button.getBoundingClientRect().bottom - innerHeight));
  await page.keyboard.press('Enter');

  const error = form.getByText('Passwords do not match');
  await error.waitFor();
  // Being visible to Playwright doesn't mean being inside the window. A difference of zero or less
  // means that the message's lower edge is.
  await expect
    .poll(() => error.evaluate(box => box.getBoundingClientRect().bottom - innerHeight))
    .toBeLessThanOrEqual(0);
});
