import { readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { crc32 } from 'node:zlib';
import { Failure, type PreferenceChange, type PreferenceValue } from '#platform/contract.ts';
import { JoinedWrites } from './joined_writes.ts';
import { replaceFile } from './key_file.ts';
import { RecordLog } from './record_log.ts';
import { syncFolderOf } from './sync_folder.ts';

type Values = Map<string, PreferenceValue>;

/** The record with the checksum of the file as it was last read or written. No preference has this name. */
const FILE_SUM = '\0file';

/**
 * Preferences in a log, to which each change adds only itself. Earlier versions know nothing but `preferences.json`. So it is
 * still written when the host ends, and when one of them has changed it since, its values count.
 */
export class PreferenceStore {
  readonly values: Values;
  readonly #path: string;
  readonly #log: RecordLog;
  /** What the log lacks. After a failed write it goes along with the next change. */
  readonly #unwritten = new Map<string, PreferenceValue | null>();
  readonly #writes = new JoinedWrites(() => this.#write());
  #isClosed = false;

  private constructor(path: string, log: RecordLog, values: Values) {
    this.#path = path;
    this.#log = log;
    this.values = values;
  }

  static async open(folder: string) {
    const path = join(folder, 'preferences.json');
    const log = await RecordLog.open(join(folder, 'preferences'));
    const logged = readLog(log);
    const noted = logged.get(FILE_SUM);
    logged.delete(FILE_SUM);
    const text = await readText(path);
    const sum = crc32(text);
    if (sum === noted) return new PreferenceStore(path, log, logged);

    const former = noted === undefined ? await readText(lastOf(path)) : '';
    const store = new PreferenceStore(path, log, parseValues(text) ?? parseValues(former) ?? logged);
    for (const key of logged.keys()) if (!store.values.has(key)) store.#unwritten.set(key, null);
    for (const [key, value] of store.values) store.#unwritten.set(key, value);
    // Last, so that after an interrupted start the next one takes the file's values again.
    store.#unwritten.set(FILE_SUM, sum);
    const written = store.#writes.request().then(() => syncFolderOf(path));
    // A full disk is no reason not to start.
    await written.catch(() => {});
    return store;
  }

  /** Resolves when the changes would survive a power cut. They can be read at once. */
  change(changes: readonly PreferenceChange[]) {
    if (this.#isClosed) return Promise.reject(new Failure('closed', 'the host has ended'));
    for (const [key, value] of changes) {
      if (value === null) this.values.delete(key);
      else this.values.set(key, value);
      this.#unwritten.set(key, value);
    }
    return this.#writes.request();
  }

  async close() {
    this.#isClosed = true;
    await this.#writes.idle();
    const text = JSON.stringify(Object.fromEntries(this.values));
    try {
      await replaceFile(this.#path, text);
      await rm(lastOf(this.#path), { force: true });
      this.#unwritten.set(FILE_SUM, crc32(text));
      await this.#writes.request();
    } catch {
      // On a full disk. The next start finds everything in the log or in the file.
    }
    await this.#log.close();
  }

  async #write() {
    const log = this.#log;
    const changes = [...this.#unwritten];
    await log.append(
      changes
        .filter(([key, value]) => value !== null || log.has(key))
        .map(([key, value]) => [key, value === null ? null : [Buffer.from(JSON.stringify(value))]]),
    );
    await log.flush();
    for (const [key, value] of changes) if (this.#unwritten.get(key) === value) this.#unwritten.delete(key);
    // The old file stays until the copy is complete, so a failure here loses nothing.
    if (log.isWasteful) await log.compact().catch(() => {});
  }
}

/** Earlier versions keep a second copy, and read it when the file is damaged. */
const lastOf = (path: string) => `${path}.last`;

function readLog(log: RecordLog): Values {
  return new Map([...log.names()].map((name) => [name, JSON.parse(String(log.readNow(name)))]));
}

/** Empty when there is no such file. */
async function readText(path: string) {
  try {
    return await readFile(path, 'utf8');
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
    return '';
  }
}

/** Null when the text is damaged. */
function parseValues(text: string): Values | null {
  try {
    const values: unknown = JSON.parse(text);
    const isObject = typeof values === 'object' && values !== null && !Array.isArray(values);
    return isObject ? new Map(Object.entries(values).filter(isPreference)) : null;
  } catch {
    return null; // cut off, or full of zeros
  }
}

function isPreference(entry: [string, unknown]): entry is [string, PreferenceValue] {
  const [, value] = entry;
  return Array.isArray(value)
    ? value.every((text) => typeof text === 'string')
    : ['string', 'number', 'boolean'].includes(typeof value);
}
