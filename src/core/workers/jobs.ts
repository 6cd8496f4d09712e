import { Failure } from '#platform/contract.ts';
import type { Files, Http } from '#platform/platform.ts';

/** What a job can use besides its input. */
export interface JobTools {
  http: Http;
  files: Files;
  /** Aborted when the caller cancels the job. */
  signal: AbortSignal;
}

/**
 * Work that would block the page. Its input and result must be plain data, because they are cloned. A job
 * that produces a long list yields its items in batches.
 */
export type Job = (
  // biome-ignore lint/suspicious/noExplicitAny: each job names its own input
  input: any,
  tools: JobTools,
) => Promise<unknown> | AsyncGenerator<readonly unknown[], unknown>;
export type Jobs = Record<string, Job>;

export type InputOf<J extends Job> = Parameters<J>[0];
export type ItemOf<J extends Job> =
  ReturnType<J> extends AsyncGenerator<readonly (infer Item)[], unknown> ? Item : never;
export type AnswerOf<J extends Job> =
  ReturnType<J> extends AsyncGenerator<readonly unknown[], infer Answer> ? Answer : Awaited<ReturnType<J>>;

/** The page receives this many in about 2 ms, so that even ten times slower devices stay smooth. */
const ITEMS_A_PIECE = 500;

/**
 * Runs a job to its end. Items are sent as objects: as JSON text, 190,000 films take 1 s longer and 200 MB
 * more, and freeing that blocks the page for up to 100 ms.
 */
export async function finishJob(
  job: Job,
  input: unknown,
  tools: JobTools,
  onItems: (items: readonly unknown[]) => void,
): Promise<unknown> {
  const running = job(input, tools);
  if (!(Symbol.asyncIterator in running)) return running;
  for (;;) {
    const { done, value } = await running.next();
    if (done) return value;
    if (tools.signal.aborted) {
      await running.return(undefined);
      throw new Failure('aborted');
    }
    for (let from = 0; from < value.length; from += ITEMS_A_PIECE)
      onItems(value.slice(from, from + ITEMS_A_PIECE));
  }
}
