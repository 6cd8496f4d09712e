import { DAY_MS, isYoungerThan } from '#core/days.ts';
import { dropOldest } from '#core/drop_oldest.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject, wholeNumberOf } from '#core/read_values.ts';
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
  /** For how many days a value counts as current. */
  lastsDays: (value: Value) => number;
}

interface Entry<Value> {
  readonly value: Value;
  /** When somebody last answered so, in days since 1970. */
  readonly day: number;
}

const FOUND_DAYS = 30;
const MISSING_DAYS = 3;
/** What is missing now may soon be there. */
export const lastsDays = (isFound: boolean) => (isFound ? FOUND_DAYS : MISSING_DAYS);

const today = () => Math.floor(Date.now() / DAY_MS);
/** For what earlier versions have stored, which must not all get old on the same day. */
const anyRecentDay = () => today() - Math.floor(Math.random() * FOUND_DAYS);

/**
 * The file is one JSON object, with a line break after so many entries. It is written and read in these pieces,
 * so that a long one does not block a slow device.
 */
const ENTRIES_PER_PIECE = 500;
const BETWEEN_PIECES = ',\n';
/** The day of an entry is a member of its own, because earlier versions stored the values alone. */
const DAY_OF = '@';

/**
 * A map of answers that is kept in a cache file. A missing or damaged file counts as empty. An old entry still serves
 * until a new answer replaces it.
 */
export class SavedMap<Value> {
  #entries = new Map<string, Entry<Value>>();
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
    return this.#entries.get(key)?.value;
  }

  /** Whether the answer should be asked for again. False for what is not here. */
  isOld(key: string) {
    const entry = this.#entries.get(key);
    if (!entry) return false;
    return !isYoungerThan(this.options.lastsDays(entry.value) * DAY_MS, entry.day * DAY_MS);
  }

  *entries(): Iterable<[key: string, value: Value]> {
    for (const [key, { value }] of this.#entries) yield [key, value];
  }

  set(key: string, value: Value) {
    this.#entries.set(key, { value, day: today() });
    this.#saveLater();
  }

  /** Adds what is not here yet from where earlier versions kept it. */
  takeOver(values: Iterable<readonly [key: string, value: Value]>) {
    for (const [key, value] of values)
      if (!this.#entries.has(key)) this.#entries.set(key, { value, day: anyRecentDay() });
    this.#saveLater();
  }

  /** The same answer has come again. */
  renew(key: string) {
    const entry = this.#entries.get(key);
    if (entry && entry.day !== today()) this.set(key, entry.value);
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
    const entries = new Map<string, Entry<Value>>();
    let isUndated = false;
    for (const piece of text.slice(1, -1).split(BETWEEN_PIECES)) {
      const parsed = parseJson(`{${piece}}`);
      const stored = isObject(parsed) ? parsed : {};
      for (const [key, json] of Object.entries(stored)) {
        const value = key.startsWith(DAY_OF) ? null : read(json);
        const day = wholeNumberOf(stored[DAY_OF + key]);
        if (value === null) continue;
        if (day === null) isUndated = true;
        entries.set(key, { value, day: day ?? anyRecentDay() });
      }
      await slices.rest();
    }
    if (this.#entries !== known) return;
    for (const [key, entry] of known) entries.set(key, entry);
    dropOldest(entries, mostEntries);
    this.#entries = entries;
    if (isUndated) this.#saveLater();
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
      const piece = Object.fromEntries(
        entries.slice(from, from + ENTRIES_PER_PIECE).flatMap(([key, { value, day }]) => [
          [key, value],
          [DAY_OF + key, day],
        ]),
      );
      pieces.push(JSON.stringify(piece).slice(1, -1));
      await slices.rest();
    }
    const json = `{${pieces.join(BETWEEN_PIECES)}}`;
    await files.write(path, new TextEncoder().encode(json)).catch(ignoreExpectedFailure);
  }
}
