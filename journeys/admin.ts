/*
 * Fills in the sign-in form with the platform's administrator, and returns once the dashboard
 * shows and the loader is hidden.
 */
import type { Page } from 'playwright-core';
import type { Platform } from '../platform/start';

export async function signInAsAdmin(page: Page, { admin }: Platform): Promise<void> {
  await page.getByLabel('Email').fill(admin.email);
  await page.getByLabel('Password').fill(admin.password!);
  await page.getByRole('button', { name: 'Sign In' }).click();
  await page.locator('#dashboard').waitFor();
  await page.locator('#loader').waitFor({ state: 'hidden' });
}
