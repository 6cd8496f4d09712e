/*
 * Compares a password with the hash stored for its provider and address; the first password given
 * for such a pair is stored and counts as right.
 */
import type { Records } from '../records.ts';
import { hashPassword, isPassword } from './tokens.ts';

export const IDENTITY_PROVIDERS = { apple: 'Apple', google: 'Google' } as const;
export type IdentityProvider = keyof typeof IDENTITY_PROVIDERS;

/** Simulates accounts at external sign-in providers. An unknown address creates one. */
export class Identities {
  readonly #records: Records;

  constructor(records: Records) {
    this.#records = records;
  }

  async isPerson(provider: IdentityProvider, email: string, password: string) {
    // With the provider in the key, one address can have different passwords at different
    // providers.
    const key = `person/${provider}/${email}`;
    const known = this.#records.get<string>(key);
    if (known) return isPassword(password, known);
    await this.#records.put(key, await hashPassword(password));
    return true;
  }
}
