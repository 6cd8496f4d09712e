import { fork } from 'node:child_process';
import { Failure } from '#platform/contract.ts';
import type { KeyringRequest, KeyringResponse } from './keyring_process.ts';

/** Returns the key of that name, or makes one. Fails while the keyring is locked, and without one. */
export type Keyring = (name: string, timeoutMs: number) => Promise<Buffer>;

/** In a process of its own, because a keyring that hangs would also keep the host from ending. */
export const askSystemKeyring: Keyring = async (name, timeoutMs) => {
  const child = fork(new URL('./keyring_process.ts', import.meta.url), { stdio: 'ignore' });
  const kill = () => child.kill('SIGKILL');
  const limit = setTimeout(kill, timeoutMs);
  process.once('exit', kill);
  try {
    const answer = await new Promise<KeyringResponse>((resolve, reject) => {
      child.once('message', resolve);
      child.once('error', reject);
      child.once('exit', () => resolve({ fault: 'no answer' }));
      child.send({ name } satisfies KeyringRequest, () => {
        // The exit handler reports the failure.
      });
    });
    if ('fault' in answer) throw new Failure('unsupported', `system keyring: ${answer.fault}`);
    return Buffer.from(answer.key, 'base64');
  } finally {
    clearTimeout(limit);
    process.off('exit', kill);
    kill();
  }
};
