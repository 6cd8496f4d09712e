import { randomBytes } from 'node:crypto';
import { Entry } from '@napi-rs/keyring';
import { KEY_BYTES } from './seal.ts';

/** What the process that asks the system keyring gets and answers. */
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
    // Without naming the store, the kernel's own would do: it forgets everything with the next restart.
    const entry = new Entry('Korvello', name, { linux: { store: 'secret-service' } });
    if (entry.getPassword() === null && mayMake) {
      entry.setPassword(randomBytes(KEY_BYTES).toString('base64'));
    }
    return { key: entry.getPassword() };
  } catch (error) {
    return { fault: String(error) };
  }
}
