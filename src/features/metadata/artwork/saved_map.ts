import { dropOldest } from '#core/drop_oldest.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';

interface SavedMapOptions<Value> {
  files: Pick<Files, 'read' | 'write'>;
  path: FilePath;
  mostEntries: number;
  saveDelayMs: number;
  /** Returns null for an unreadable value. */
  read: (json: unknown) => Value | null;
}

/** A map of JSON values that is kept in a cache file. A missing or damaged file counts as empty. */
export class SavedMap<Value> {
  readonly #entries = new Map<string, Value>();
  #loaded: Promise<void> | null = null;
  #saveTimer: ReturnType<typeof setTimeout> | undefined;
  #isDisposed = false;

  constructor(private readonly options: SavedMapOptions<Value>) {}

  /** Reads the file on the first call. Await it before `set`, so that the oldest entries stay first. */
  load() {
    const { files, path, read } = this.options;
    this.#loaded ??= files.read(path).then((bytes) => {
      const stored = parseJson(new TextDecoder().decode(bytes));
      for (const [key, json] of Object.entries(isObject(stored) ? stored : {})) {
        const value = read(json);
        if (value !== null) this.#entries.set(key, value);
      }
    }, ignoreExpectedFailure);
    return this.#loaded;
  }

  get(key: string) {
    return this.#entries.get(key);
  }

  entries() {
    return this.#entries.entries();
  }

  set(key: string, value: Value) {
    this.#entries.set(key, value);
    this.#saveLater();
  }

  clear() {
    this.#entries.clear();
    this.#saveLater();
  }

  dispose() {
    this.#isDisposed = true;
    clearTimeout(this.#saveTimer);
  }

  #saveLater() {
    clearTimeout(this.#saveTimer);
    if (!this.#isDisposed) this.#saveTimer = setTimeout(() => this.#save(), this.options.saveDelayMs);
  }

  #save() {
    const { files, path, mostEntries } = this.options;
    dropOldest(this.#entries, mostEntries);
    const json = JSON.stringify(Object.fromEntries(this.#entries));
    void files.write(path, new TextEncoder().encode(json)).catch(ignoreExpectedFailure);
  }
}
