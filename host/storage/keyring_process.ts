import { randomBytes } from 'node:crypto';
import { Entry } from '@napi-rs/keyring';
import { KEY_BYTES } from './seal.ts';

/** The messages exchanged with the process that talks to the system keyring. */
export interface KeyringRequest {
  name: string;
  mayMake: boolean;
}
export type KeyringResponse = { key: string | null } | { fault: string };

process.once('message', ({ name, mayMake }: KeyringRequest) => {
  process.send!(answer(name, mayMake), () => process.exit());
});

function answer(name: string, mayMake: boolean): KeyringResponse {
  try {
    // The default store would fall back to the kernel keyring, which is lost at every reboot.
    const entry = new Entry('Korvello', name, { linux: { store: 'secret-service' } });
    if (entry.getPassword() === null && mayMake) {
      entry.setPassword(randomBytes(KEY_BYTES).toString('base64'));
    }
    return { key: entry.getPassword() };
  } catch (error) {
    return { fault: String(error) };
  }
}
