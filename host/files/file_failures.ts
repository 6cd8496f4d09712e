import { Failure, type FailureCode } from '#platform/contract.ts';

const FAILURES: Record<string, [FailureCode, string]> = {
  ENOSPC: ['disk-full', 'no space left on the disk'],
  EDQUOT: ['disk-full', 'no space left for this user'],
  EACCES: ['denied', 'no permission'],
  EPERM: ['denied', 'no permission'],
  EROFS: ['denied', 'the disk is read-only'],
  ENOENT: ['no-file', 'no such file'],
  ENOTDIR: ['address', 'a file stands where a folder is named'],
  EISDIR: ['address', 'a folder, not a file'],
  ENOTEMPTY: ['address', 'a folder that is not empty stands there'],
  EEXIST: ['address', 'something else stands there'],
  ELOOP: ['address', 'a link'],
  ENAMETOOLONG: ['address', 'the name is too long'],
};

export function toFileFailure(error: unknown) {
  const known = FAILURES[(error as NodeJS.ErrnoException)?.code ?? ''];
  return known ? new Failure(...known) : error;
}

/** Wraps the calls so that file system errors are thrown as a Failure. */
export function withFileFailures<Calls extends object>(calls: Calls): Calls {
  const wrapped = Object.entries(calls).map(([name, call]) => [
    name,
    async (...given: unknown[]) => {
      try {
        return await call(...given);
      } catch (error) {
        throw toFileFailure(error);
      }
    },
  ]);
  return Object.fromEntries(wrapped);
}
