/*
 * Answers from memory where it can, and otherwise queues the title and returns an empty key at
 * once. A timer hands the queue to `warm`, which has the worker compute what is missing, and
 * `onBatch` then tells the owner that asking again is worthwhile. A title thus moves from
 * `#queued` through `#jobs` to `#keys`.
 */
import { dropOldest } from '#core/drop_oldest.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { ProviderWork } from '#provider/provider_work.ts';
import { titleLookupKey } from '#text/title_keys.ts';

const BATCH_MS = 300;
const MOST_KEYS = 20_000;

/** The lookup keys of the titles that screens ask about, computed in batches by a worker. */
export class TitleKeyCache {
  readonly #keys = new Map<string, string>();
  readonly #queued = new Set<string>();
  /**
   * The running batch of each title, so that a second request waits for it instead of starting
   * another.
   */
  readonly #jobs = new Map<string, Promise<void>>();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly work: Pick<ProviderWork, 'run'>,
    private readonly onBatch: () => void,
  ) {}

  /** Returns the empty key, which matches nothing, until the title's batch has run. */
  keyOf(title: string, computeNow: boolean) {
    if (computeNow && !this.#keys.has(title)) this.#store(title, titleLookupKey(title));
    const key = this.#keys.get(title);
    if (key !== undefined) return key;
    this.#queued.add(title);
    // Only the first queued title starts the timer: titles asked for at 0 and 200 ms both leave at
    // 300 ms.
    this.#timer ??= setTimeout(() => {
      const titles = [...this.#queued];
      this.#queued.clear();
      this.#timer = undefined;
      void this.warm(titles);
    }, BATCH_MS);
    return '';
  }

  isKnown(title: string) {
    return this.#keys.has(title);
  }

  async warm(titles: readonly string[]) {
    const missing = [...new Set(titles)].filter((title) => title !== '' && !this.#keys.has(title));
    const unstarted = missing.filter((title) => !this.#jobs.has(title));
    if (unstarted.length > 0) {
      const job = this.#compute(unstarted);
      for (const title of unstarted) this.#jobs.set(title, job);
    }
    await Promise.all(new Set(missing.map((title) => this.#jobs.get(title))));
  }

  dispose() {
    clearTimeout(this.#timer);
  }

  async #compute(titles: string[]) {
    // After a failure the titles are queued again by their next lookup.
    const keys = await this.work.run('titleLookupKeys', titles).catch(ignoreExpectedFailure);
    // Comes before the check for failure, since a finished job left here would keep its titles
    // from being tried again.
    for (const title of titles) this.#jobs.delete(title);
    if (!keys) return;
    // Keys are matched to titles by position.
    for (const [at, title] of titles.entries()) this.#store(title, keys[at]!);
    this.onBatch();
  }

  #store(title: string, key: string) {
    this.#keys.set(title, key);
    dropOldest(this.#keys, MOST_KEYS);
  }
}
