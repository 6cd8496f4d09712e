import { randomBytes } from 'node:crypto';
import { Entry } from '@napi-rs/keyring';
import { KEY_BYTES } from './seal.ts';

/** The messages exchanged with the process that talks to the system keyring. */
export interface KeyringRequest {
  name: string;
}
export type KeyringResponse = { key: string } | { fault: string };

process.once('message', ({ name }: KeyringRequest) => {
  process.send!(answer(name), () => process.exit());
});

function answer(name: string): KeyringResponse {
  try {
    // The default store would fall back to the kernel keyring, which is lost at every reboot.
    const entry = new Entry('Korvello', name, { linux: { store: 'secret-service' } });
    const known = entry.getPassword();
    if (known) return { key: known };
    entry.setPassword(randomBytes(KEY_BYTES).toString('base64'));
    // Read again, so that a keyring that keeps nothing counts as none.
    const key = entry.getPassword();
    return key ? { key } : { fault: 'it did not keep the key' };
  } catch (error) {
    return { fault: String(error) };
  }
}
