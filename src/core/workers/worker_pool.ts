import { Failure, type FailureCode } from '#platform/contract.ts';
import { isHostKnown, whenHostIsKnown } from '#platform/known_host.ts';
import type { StartJob } from './work.ts';

/** The first message. By the greeting, the worker recognises the host when it connects. */
export type Introduction = { greeting: string };
export type ToWorker = { id: number; name: string; input: unknown } | { id: number; name: null };
export type FromWorker = { id: number } & (
  | { kind: 'items'; items: readonly unknown[] }
  | { kind: 'answer'; answer: unknown }
  | { kind: 'failed'; code: FailureCode | null; error: unknown }
);

/** One for each of the three lists of a catalogue, which are read at the same time. */
const MOST_WORKERS = 3;
/** A worker that has read a long list keeps its memory until it ends. */
const IDLE_MS = 10_000;

interface RunningJob {
  onItems(items: readonly unknown[]): void;
  resolve(answer: unknown): void;
  reject(error: unknown): void;
}
interface Helper {
  worker: Worker;
  running: Map<number, RunningJob>;
  idle?: ReturnType<typeof setTimeout>;
}

/** Workers that start when there is work for them and end when there is none. */
export class WorkerPool {
  readonly #helpers = new Set<Helper>();
  #lastId = 0;

  constructor(
    private readonly startWorker: () => Worker,
    private readonly greeting: string,
  ) {}

  readonly start: StartJob = async (name, input, signal, onItems) => {
    if (this.#helpers.size === 0 && !isHostKnown()) await whenHostIsKnown();
    return this.#run(name, input, signal, onItems);
  };

  readonly #run: StartJob = (name, input, signal, onItems) =>
    new Promise((resolve, reject) => {
      const helper = this.#leastBusy();
      const id = ++this.#lastId;
      const send = (message: ToWorker) => helper.worker.postMessage(message);
      const stop = () => send({ id, name: null });
      const end = () => {
        signal.removeEventListener('abort', stop);
        helper.running.delete(id);
        if (helper.running.size === 0) helper.idle = setTimeout(() => this.#dismiss(helper), IDLE_MS);
      };
      signal.addEventListener('abort', stop);
      clearTimeout(helper.idle);
      helper.running.set(id, {
        onItems,
        resolve(answer) {
          end();
          resolve(answer);
        },
        reject(error) {
          end();
          reject(error);
        },
      });
      try {
        send({ id, name, input });
      } catch (error) {
        // Input that cannot be copied, a function for example.
        helper.running.get(id)?.reject(error);
      }
    });

  dispose() {
    for (const helper of [...this.#helpers]) this.#dismiss(helper, new Failure('closed'));
  }

  #leastBusy() {
    const [best] = [...this.#helpers].sort((a, b) => a.running.size - b.running.size);
    const isEnough = best?.running.size === 0 || this.#helpers.size >= MOST_WORKERS || !isHostKnown();
    return best && isEnough ? best : this.#hire();
  }

  #hire() {
    const helper: Helper = { worker: this.startWorker(), running: new Map() };
    helper.worker.onmessage = ({ data }: MessageEvent<FromWorker>) => {
      const job = helper.running.get(data.id);
      if (data.kind === 'items')
        try {
          job?.onItems(data.items);
        } catch (error) {
          job?.reject(error);
        }
      else if (data.kind === 'answer') job?.resolve(data.answer);
      else job?.reject(data.code ? new Failure(data.code, String(data.error)) : data.error);
    };
    // Its script could not be loaded, or it ran out of memory.
    helper.worker.onerror = (event) => this.#dismiss(helper, new Error(event.message || 'a worker ended'));
    helper.worker.postMessage({ greeting: this.greeting } satisfies Introduction);
    this.#helpers.add(helper);
    return helper;
  }

  #dismiss(helper: Helper, reason?: Error) {
    this.#helpers.delete(helper);
    helper.worker.terminate();
    for (const job of [...helper.running.values()]) job.reject(reason);
    clearTimeout(helper.idle);
  }
}
