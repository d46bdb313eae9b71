/*
 * Turns a password into a salted scrypt trace, kept as `salt:hash` in hex, and checks later tries
 * against it.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

const derive = promisify<string, Buffer, number, Buffer>(scrypt);
const LENGTH = 32;

/** What may be kept of a password; of an empty one nothing. */
export async function hashPassword(password: string): Promise<string> {
  if (!password) return '';
  const salt = randomBytes(16);
  const hash = await derive(password, salt, LENGTH);
  return `${salt.toString('hex')}:${hash.toString('hex')}`;
}

export async function isPassword(password: string, kept: string): Promise<boolean> {
  // Without a trace only an empty password fits; with one, an empty password is refused before any
  // hashing.
  if (!kept || !password) return !kept && !password;
  const [salt = '', hash = ''] = kept.split(':');
  return timingSafeEqual(await derive(password, Buffer.from(salt, 'hex'), LENGTH), Buffer.from(hash, 'hex'));
}
