import type * as Api from '#api/index.ts';
import { HOUR_MS, isYoungerThan } from '#core/days.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Files } from '#platform/platform.ts';

const PATH = 'cache/explorer_all_snapshot_v1.json';
const MAX_AGE_MS = 6 * HOUR_MS;

interface Snapshot {
  readonly data: Api.Unread<Api.Feed>;
  readonly scope: string;
  readonly savedAt: number;
}

/**
 * The backend's last full feed, in memory and on disk, so that the home appears at
 * once. No operation rejects.
 */
export class HomeSnapshot {
  #held: Snapshot | null = null;
  /** Changes run in order, so that a slow write cannot bring back a deleted file. */
  #lastChange: Promise<unknown> = Promise.resolve();

  constructor(private readonly files: Pick<Files, 'read' | 'write' | 'delete'>) {}

  writeHomeSnapshot(data: Api.Unread<Api.Feed>, scope: string) {
    const now = new Date();
    this.#held = { data, scope, savedAt: now.getTime() };
    const text = JSON.stringify({ v: 1, scope, savedAt: now.toISOString(), data });
    return this.#change(() => this.files.write(PATH, new TextEncoder().encode(text)));
  }

  /** Null unless the snapshot belongs to `scope` and is recent. */
  async readHomeSnapshot(scope: string) {
    // The file never holds anything newer than the memory does.
    const snapshot = this.#held ?? (await this.#readFile());
    if (snapshot?.scope !== scope) return null;
    return isYoungerThan(MAX_AGE_MS, snapshot.savedAt) ? snapshot.data : null;
  }

  delete() {
    this.#held = null;
    return this.#change(() => this.files.delete(PATH));
  }

  async #readFile(): Promise<Snapshot | null> {
    await this.#lastChange;
    const bytes = await this.files.read(PATH).catch(ignoreExpectedFailure);
    const stored = bytes && parseJson(new TextDecoder().decode(bytes));
    if (!isObject(stored) || !isObject(stored.data)) return null;
    return { data: stored.data, scope: String(stored.scope), savedAt: Date.parse(String(stored.savedAt)) };
  }

  #change(run: () => Promise<unknown>) {
    this.#lastChange = this.#lastChange.then(run).catch(ignoreExpectedFailure);
    return this.#lastChange;
  }
}
