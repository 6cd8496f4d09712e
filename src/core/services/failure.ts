import { Failure } from '#platform/contract.ts';
import { maskAddresses } from '../net/mask_address.ts';

/** What a screen can word: offline, refused, called off. Anything else is a bug of ours and gets reported. */
export function toFailure(error: unknown): Failure {
  if (error instanceof Failure) return error;
  reportBug(error);
  return new Failure('other', String(error));
}

/** For what should never happen: the application goes on, whoever looks at the console sees it. */
export function reportBug(error: unknown) {
  console.error(maskAddresses((error instanceof Error && error.stack) || String(error)));
}
