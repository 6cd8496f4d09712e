import { createLog } from '#core/log.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import { DOWNLOAD_ENTRY_PREFIX } from '#core/storage/cache_manager.ts';
import type { FileFacts, FilePath } from '#platform/contract.ts';
import type { Box, Files } from '#platform/platform.ts';
import { DOWNLOADS_FOLDER, type DownloadEntry, filePathOf, isDownloadEntry } from './download_entry.ts';
import { filmNoteOf, readFilmNote } from './film_note.ts';

const log = createLog('DownloadStore');

/** The records of the downloads in the cache box, and their files. */
export class DownloadRecords {
  /**
   * Films that only their notes tell of while a keyring is locked. Their records come back with it, and
   * would lose to what was saved meanwhile, which lacks poster and synopsis.
   */
  readonly #unsaved = new Map<string, DownloadEntry>();

  constructor(
    private readonly box: Box,
    private readonly files: Files,
  ) {}

  /**
   * Reads the records at start-up. A finished film whose record was lost with the box gets it back from the
   * note beside it. Other files without a record are deleted, unless the records are `incomplete` because
   * those made before a keyring was locked cannot be read for now.
   */
  async open({ incomplete = false } = {}) {
    // Listed first, so that what another window starts meanwhile is no orphan.
    const files = await this.files.list(DOWNLOADS_FOLDER);
    const entries = await this.records();
    const unrecorded = files.filter(({ path }) => !entries.some(({ id }) => id === entryIdOf(path)));
    const found = await this.#findByNotes(unrecorded);
    const orphans = incomplete
      ? []
      : unrecorded.filter(({ path }) => !found.some(({ id }) => id === entryIdOf(path)));
    await Promise.all(orphans.map(({ path }) => this.files.delete(path))).catch(ignoreExpectedFailure);
    if (orphans.length > 0) log(`cleanupOrphans removed ${orphans.length} orphan file(s)`);
    // Earlier versions wrote no notes.
    const unnoted = entries.filter(({ id }) => !files.some(({ path }) => path === notePathOf(id)));
    if (incomplete) for (const entry of found) this.#unsaved.set(entry.id, entry);
    await Promise.all([...found, ...unnoted].map((entry) => this.save(entry)));
    return [...entries, ...found];
  }

  async records() {
    const keys = (await this.box.keys()).filter((key) => key.startsWith(DOWNLOAD_ENTRY_PREFIX));
    const stored = await Promise.all(keys.map((key) => this.box.get(key)));
    return [...stored.filter(isDownloadEntry), ...this.#unsaved.values()];
  }

  /**
   * Resolves with why the record could not be written, as on a full disk. Its next change writes it again.
   */
  async save(entry: DownloadEntry) {
    if (this.#unsaved.has(entry.id)) {
      this.#unsaved.set(entry.id, entry);
      return null;
    }
    const writes = [this.box.put(DOWNLOAD_ENTRY_PREFIX + entry.id, entry)];
    // Also before the film is finished, because that may happen while no page is open.
    if (entry.status === 'queued' || entry.status === 'completed')
      writes.push(this.files.write(notePathOf(entry.id), new TextEncoder().encode(filmNoteOf(entry))));
    const [failure] = await Promise.all(writes.map((write) => write.then(() => null, toFailure)));
    return failure ?? null;
  }

  async hasFile(entry: DownloadEntry) {
    return (await this.files.facts(filePathOf(entry))) !== null;
  }

  /** The files go first, because removing a record needs room on the disk. */
  async delete(entry: DownloadEntry) {
    await this.deleteFiles(entry.id).catch(ignoreExpectedFailure);
    this.#unsaved.delete(entry.id);
    await this.box.remove(DOWNLOAD_ENTRY_PREFIX + entry.id);
  }

  async deleteFiles(entryId: string) {
    // Without its note, a film that cannot be deleted now is an orphan at the next start.
    await this.files.delete(notePathOf(entryId));
    const all = await this.files.list(DOWNLOADS_FOLDER);
    const own = all.filter(({ path }) => entryIdOf(path) === entryId);
    await Promise.all(own.map(({ path }) => this.files.delete(path)));
  }

  async #findByNotes(files: readonly FileFacts[]) {
    const entries = files.map(async (film) => {
      const notePath = notePathOf(entryIdOf(film.path));
      if (!files.some(({ path }) => path === notePath)) return null;
      const note = new TextDecoder().decode(await this.files.read(notePath));
      const entry = readFilmNote(note, film);
      return entry && filePathOf(entry) === film.path ? entry : null;
    });
    return (await Promise.all(entries)).filter((entry) => entry !== null);
  }
}

/** The name of every file of a download, finished or not, begins with its id and a dot. */
const entryIdOf = (path: FilePath) => path.slice(DOWNLOADS_FOLDER.length + 1).split('.')[0]!;

/** No film has this name, because its extension contains no dot. */
const notePathOf = (entryId: string): FilePath => `${DOWNLOADS_FOLDER}/${entryId}.film.json`;
