import { fork } from 'node:child_process';
import { Failure } from '#platform/contract.ts';
import type { KeyringRequest, KeyringResponse } from './keyring_process.ts';

/** Returns the key of that name. Returns null when there is none and `mayMake` is false. */
export type Keyring = (name: string, mayMake: boolean) => Promise<Buffer | null>;

const LONGEST_ANSWER_MS = 10_000;

/** In a process of its own, because a keyring that hangs would also keep the host from ending. */
export const askSystemKeyring: Keyring = async (name, mayMake) => {
  const child = fork(new URL('./keyring_process.ts', import.meta.url), { stdio: 'ignore' });
  const kill = () => child.kill('SIGKILL');
  const limit = setTimeout(kill, LONGEST_ANSWER_MS);
  process.once('exit', kill);
  try {
    const answer = await new Promise<KeyringResponse>((resolve, reject) => {
      child.once('message', resolve);
      child.once('error', reject);
      child.once('exit', () => resolve({ fault: 'no answer' }));
      child.send({ name, mayMake } satisfies KeyringRequest, () => {
        // The exit handler reports the failure.
      });
    });
    if ('fault' in answer) throw new Failure('unavailable', `system keyring: ${answer.fault}`);
    return answer.key === null ? null : Buffer.from(answer.key, 'base64');
  } finally {
    clearTimeout(limit);
    process.off('exit', kill);
    kill();
  }
};
