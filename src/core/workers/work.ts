import { Failure } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';
import { type AnswerOf, finishJob, type InputOf, type ItemOf, type Jobs } from './jobs.ts';
import { WorkerPool } from './worker_pool.ts';

/** Runs the jobs of one module off the page's thread. */
export interface Work<J extends Jobs> {
  run<Name extends keyof J & string>(
    name: Name,
    input: InputOf<J[Name]>,
    signal?: AbortSignal,
  ): Promise<AnswerOf<J[Name]>>;
  /** For jobs that yield a list: it arrives in pieces, so that the page stays quick however long it is. */
  list<Name extends keyof J & string, Item = ItemOf<J[Name]>>(
    name: Name,
    input: InputOf<J[Name]>,
    signal?: AbortSignal,
    /** Called with each piece as it arrives. Returns what is put into the list instead. */
    receive?: (piece: readonly ItemOf<J[Name]>[]) => readonly Item[],
  ): Promise<{ items: Item[]; answer: AnswerOf<J[Name]> }>;
  dispose(): void;
}

/** Starts one job; `onItems` gets each piece of its list. */
export type StartJob = (
  name: string,
  input: unknown,
  signal: AbortSignal,
  onItems: (items: readonly unknown[]) => void,
) => Promise<unknown>;

/** Uses workers in a browser. In Node tests the same jobs run in-process. */
export function createWork<J extends Jobs>(
  platform: Pick<Platform, 'http' | 'files' | 'surroundings'>,
  loadJobs: () => Promise<J>,
  startWorker: () => Worker,
): Work<J> {
  const { hostGreeting } = platform.surroundings;
  const pool = hostGreeting === null ? null : new WorkerPool(startWorker, hostGreeting);
  const start: StartJob =
    pool?.start ??
    (async (name, input, signal, onItems) => {
      const { [name]: job } = await loadJobs();
      const tools = { http: platform.http, files: platform.files, signal };
      // Cloned as for a worker, so that tests catch values that cannot be transferred.
      const onCopies = (items: readonly unknown[]) => onItems(structuredClone(items));
      return structuredClone(await finishJob(job!, structuredClone(input), tools, onCopies));
    });
  return {
    run: (name, input, signal) => unlessAborted(signal, (until) => start(name, input, until, () => {})),
    async list(name, input, signal, receive = (piece) => piece as never) {
      const items: unknown[] = [];
      const answer = await unlessAborted(signal, (until) =>
        start(name, input, until, (piece) => items.push(...receive(piece as never))),
      );
      return { items, answer } as never;
    },
    dispose: () => pool?.dispose(),
  };
}

/** Rejects as soon as the signal aborts, without waiting for the job to notice. */
async function unlessAborted(
  signal: AbortSignal = new AbortController().signal,
  work: (signal: AbortSignal) => Promise<unknown>,
): Promise<never> {
  if (signal.aborted) throw new Failure('aborted');
  let stop = () => {};
  const aborted = new Promise<never>((_, reject) => {
    stop = () => reject(new Failure('aborted'));
    signal.addEventListener('abort', stop);
  });
  try {
    return (await Promise.race([work(signal), aborted])) as never;
  } finally {
    signal.removeEventListener('abort', stop);
  }
}
