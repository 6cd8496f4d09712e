import { checkSuccess, readEnvelope } from '#core/net/response_envelope.ts';
import type { WholeAnswer } from '#core/net/whole_answer.ts';
import { Failure } from '#platform/contract.ts';

/**
 * Throws unless the backend says that it stored the change. Returns the response's
 * `data`, which may be missing.
 */
export function checkAccepted(response: WholeAnswer) {
  checkSuccess(response);
  const { success, data } = readEnvelope(response);
  if (success !== true) throw new Failure('denied');
  return data;
}
