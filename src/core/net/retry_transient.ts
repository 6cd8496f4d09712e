import { Failure, type FailureCode } from '#platform/contract.ts';
import { pause } from '../wait_at_most.ts';

const RETRY_AFTER_MS = [1000, 2000];
const TRANSIENT: ReadonlySet<FailureCode> = new Set([
  'closed',
  'dns',
  'refused',
  'reset',
  'socket',
  'timeout',
  'unreachable',
]);

/** Repeats a request that failed on the network, at most twice. An error response is not repeated. */
export async function retryTransient<Result>(request: () => Promise<Result>, signal?: AbortSignal) {
  for (const delayMs of RETRY_AFTER_MS)
    try {
      return await request();
    } catch (error) {
      if (!(error instanceof Failure && TRANSIENT.has(error.code)) || signal?.aborted) throw error;
      await pause(delayMs);
      if (signal?.aborted) throw error;
    }
  return request();
}
