import { createCipheriv, createDecipheriv, randomBytes, webcrypto } from 'node:crypto';

export const KEY_BYTES = 32;
/** A sealed value consists of a 12-byte IV, the cipher text and a 16-byte authentication tag. */
const IV_BYTES = 12;
const TAG_BYTES = 16;
/** Values of this size or more are encrypted on another thread, so that the host stays responsive. */
const LARGE_BYTES = 2 ** 16;

/** AES-256-GCM. The value's name is authenticated too, so one value cannot be swapped for another. */
export class Seal {
  readonly #key: Uint8Array;
  readonly #threadKey: Promise<webcrypto.CryptoKey>;

  constructor(key: Uint8Array) {
    this.#key = key;
    this.#threadKey = webcrypto.subtle.importKey('raw', key, 'AES-GCM', false, ['encrypt', 'decrypt']);
  }

  async seal(name: string, text: Uint8Array): Promise<Uint8Array[]> {
    const iv = randomBytes(IV_BYTES);
    const additionalData = Buffer.from(name);
    if (text.length >= LARGE_BYTES) {
      const how = { name: 'AES-GCM', iv, additionalData };
      return [iv, new Uint8Array(await webcrypto.subtle.encrypt(how, await this.#threadKey, text))];
    }
    const cipher = createCipheriv('aes-256-gcm', this.#key, iv).setAAD(additionalData);
    return [iv, cipher.update(text), cipher.final(), cipher.getAuthTag()];
  }

  /** Null when it was sealed with another key, for another name, or damaged since. */
  async open(name: string, sealed: Buffer): Promise<Uint8Array | null> {
    if (sealed.length < LARGE_BYTES) return this.openNow(name, sealed);
    const how = { name: 'AES-GCM', iv: sealed.subarray(0, IV_BYTES), additionalData: Buffer.from(name) };
    try {
      const text = await webcrypto.subtle.decrypt(how, await this.#threadKey, sealed.subarray(IV_BYTES));
      return new Uint8Array(text);
    } catch {
      return null;
    }
  }

  openNow(name: string, sealed: Buffer): Buffer | null {
    if (sealed.length < IV_BYTES + TAG_BYTES) return null;
    const iv = sealed.subarray(0, IV_BYTES);
    const cipher = createDecipheriv('aes-256-gcm', this.#key, iv, { authTagLength: TAG_BYTES });
    cipher.setAAD(Buffer.from(name)).setAuthTag(sealed.subarray(-TAG_BYTES));
    const text = cipher.update(sealed.subarray(IV_BYTES, -TAG_BYTES));
    try {
      cipher.final();
      return text;
    } catch {
      return null;
    }
  }
}
