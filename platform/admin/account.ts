import { randomBytes } from 'node:crypto';
import { hashed, matches } from '../passwords';
import type { Records } from '../records';
import { teacher as sampleTeacher } from '../sample-class/people';

/** The administrator is no row of `users`: a teacher who registers this address gains nothing. */
export const adminEmail = (): string => process.env.OVRANA_ADMIN_EMAIL?.trim() || 'admin@example.com';

export const sparedAccounts = () => ({ kept_email: adminEmail(), demo_email: sampleTeacher.email });

/** Keeps the hash of the chosen password, or of a random one at the first start, which alone can tell it. */
export async function setUpAdmin(records: Records) {
  const chosen = process.env.OVRANA_ADMIN_PASSWORD;
  const randomPassword =
    chosen || records.readSetting('admin_password') ? undefined : randomBytes(8).toString('hex');
  const password = chosen || randomPassword;
  if (password) records.writeSetting('admin_password', await hashed(password));
  return { email: adminEmail(), password: randomPassword };
}

export async function isAdmin(records: Records, email: string, password: unknown): Promise<boolean> {
  const hash = records.readSetting('admin_password');
  // The password is checked for a wrong address too, so that the time taken tells nothing.
  const isRight = hash !== undefined && typeof password === 'string' && (await matches(password, hash));
  return isRight && email.toLowerCase() === adminEmail().toLowerCase();
}
