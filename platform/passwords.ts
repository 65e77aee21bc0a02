/*
 * Keeps a password as `salt:key`, both in base64, with scrypt and a fresh salt for each.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

const derive = promisify<string, Buffer, number, Buffer>(scrypt);

export async function hashed(password: string): Promise<string> {
  const salt = randomBytes(16);
  return `${salt.toString('base64')}:${(await derive(password, salt, 32)).toString('base64')}`;
}

export async function matches(password: string, hash: string): Promise<boolean> {
  const [salt, key] = hash.split(':').map(part => Buffer.from(part, 'base64'));
  // Deriving `key.length` bytes makes both buffers equally long; `timingSafeEqual` throws
  // otherwise.
  return timingSafeEqual(await derive(password, salt, key.length), key);
}
