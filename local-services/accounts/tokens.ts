/*
 * Issues and checks signed tokens, password records and secrets with Node's own crypto. signToken
 * and readToken share one HEADER text and mac, so a change to either makes tokens issued earlier
 * unreadable. A password record carries its own salt, which isPassword takes back out to repeat
 * the hash.
 */
import { createHash, createHmac, randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { recordOf } from '../unknown.ts';

const HEADER = encode({ alg: 'HS256', typ: 'JWT' });
const HASH_BYTES = 32;
const hash = promisify<string, Buffer, number, Buffer>(scrypt);

export const randomWord = (bytes = 24) => randomBytes(bytes).toString('base64url');
export const mac = (key: string, text: string) => createHmac('sha256', key).update(text).digest('base64url');

/** Compares two secrets in constant time. */
export function isSame(one: string, other: string) {
  // Digests are 32 bytes whatever the input, and timingSafeEqual throws on unequal lengths.
  const [a, b] = [one, other].map((text) => createHash('sha256').update(text).digest());
  return timingSafeEqual(a!, b!);
}

export function signToken(key: string, claims: object) {
  const body = `${HEADER}.${encode(claims)}`;
  return `${body}.${mac(key, body)}`;
}

/** Returns null when the signature is wrong or the token has expired. */
export function readToken(key: string, token: string) {
  const [header, claims, signature, ...more] = token.split('.');
  // The header is compared as text, so a token naming another algorithm stops here.
  if (header !== HEADER || !claims || !signature || more.length > 0) return null;
  if (!isSame(signature, mac(key, `${header}.${claims}`))) return null;
  const read = recordOf(JSON.parse(Buffer.from(claims, 'base64url').toString()));
  // exp counts seconds and Date.now() milliseconds. A missing exp becomes NaN, which compares
  // false, so that token reads as expired.
  return Number(read.exp) * 1000 > Date.now() ? read : null;
}

export async function hashPassword(password: string) {
  const salt = randomBytes(16);
  // isPassword must normalize the same way, or composed and decomposed accents would hash
  // differently.
  const result = await hash(password.normalize('NFKC'), salt, HASH_BYTES);
  return `${salt.toString('base64url')}.${result.toString('base64url')}`;
}

export async function isPassword(password: string, stored: string) {
  const [salt, expected] = stored.split('.').map((part) => Buffer.from(part, 'base64url'));
  return timingSafeEqual(await hash(password.normalize('NFKC'), salt!, HASH_BYTES), expected!);
}

/** Checks a PKCE verifier against its challenge. */
export function isVerifier(verifier: string, challenge: string, method: string) {
  const plain = method.toLowerCase() === 'plain';
  return isSame(plain ? verifier : createHash('sha256').update(verifier).digest('base64url'), challenge);
}

function encode(value: object) {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}
