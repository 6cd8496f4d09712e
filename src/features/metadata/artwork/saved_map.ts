import { dropOldest } from '#core/drop_oldest.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject } from '#core/read_values.ts';
import { ignoreExpectedFailure, orNull } from '#core/services/failure.ts';
import { TimeSlices } from '#core/time_slices.ts';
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

/**
 * The file is one JSON object, with a line break after so many entries. It is written and read in these pieces,
 * so that a long one does not block a slow device.
 */
const ENTRIES_PER_PIECE = 500;
const BETWEEN_PIECES = ',\n';

/** A map of JSON values that is kept in a cache file. A missing or damaged file counts as empty. */
export class SavedMap<Value> {
  #entries = new Map<string, Value>();
  #loaded: Promise<void> | null = null;
  #saveTimer: ReturnType<typeof setTimeout> | undefined;
  #isDisposed = false;

  constructor(private readonly options: SavedMapOptions<Value>) {}

  /** Reads the file on the first call. What has been set by then is newer and stays. */
  load() {
    this.#loaded ??= this.#read();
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

  delete(key: string) {
    if (this.#entries.delete(key)) this.#saveLater();
  }

  clear() {
    // Keeps out what is still being read.
    this.#loaded = Promise.resolve();
    this.#entries = new Map();
    this.#saveLater();
  }

  dispose() {
    this.#isDisposed = true;
    clearTimeout(this.#saveTimer);
  }

  async #read() {
    const { files, path, read, mostEntries } = this.options;
    const known = this.#entries;
    const bytes = await files.read(path).catch((error) => {
      // The file may be there all the same, so it is asked for once more before it is replaced.
      if (this.#entries === known) this.#loaded = null;
      return orNull(error);
    });
    const text = bytes ? new TextDecoder().decode(bytes) : '{}';
    const slices = new TimeSlices();
    const entries = new Map<string, Value>();
    for (const piece of text.slice(1, -1).split(BETWEEN_PIECES)) {
      const stored = parseJson(`{${piece}}`);
      for (const [key, json] of Object.entries(isObject(stored) ? stored : {})) {
        const value = read(json);
        if (value !== null) entries.set(key, value);
      }
      await slices.rest();
    }
    if (this.#entries !== known) return;
    for (const [key, value] of known) entries.set(key, value);
    dropOldest(entries, mostEntries);
    this.#entries = entries;
  }

  #saveLater() {
    clearTimeout(this.#saveTimer);
    if (!this.#isDisposed) this.#saveTimer = setTimeout(() => void this.#save(), this.options.saveDelayMs);
  }

  async #save() {
    const { files, path, mostEntries } = this.options;
    await this.load();
    dropOldest(this.#entries, mostEntries);
    const entries = [...this.#entries];
    const slices = new TimeSlices();
    const pieces: string[] = [];
    for (let from = 0; from < entries.length; from += ENTRIES_PER_PIECE) {
      const piece = Object.fromEntries(entries.slice(from, from + ENTRIES_PER_PIECE));
      pieces.push(JSON.stringify(piece).slice(1, -1));
      await slices.rest();
    }
    const json = `{${pieces.join(BETWEEN_PIECES)}}`;
    await files.write(path, new TextEncoder().encode(json)).catch(ignoreExpectedFailure);
  }
}
