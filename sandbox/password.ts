/*
 * Stores the salt and scrypt digest in one string, so a check can hash again with the same salt.
 */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

export function hashPassword(password: string, salt = randomBytes(16).toString('hex')): string {
  return `${salt} ${scryptSync(password, salt, 32).toString('hex')}`
}

export function isPassword(password: string, hash: string): boolean {
  const again = Buffer.from(hashPassword(password, hash.split(' ')[0]))
  // timingSafeEqual throws on unequal lengths, so they are compared first.
  return again.length === hash.length && timingSafeEqual(again, Buffer.from(hash))
}
