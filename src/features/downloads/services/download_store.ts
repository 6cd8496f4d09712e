import { createLog } from '#core/log.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { DOWNLOAD_ENTRY_PREFIX } from '#core/storage/cache_manager.ts';
import type { Box, Files } from '#platform/platform.ts';
import { DOWNLOADS_FOLDER, type DownloadEntry, filePathOf, isDownloadEntry } from './download_entry.ts';

const log = createLog('DownloadService');

/** The records of the downloads in the cache box, and their files. */
export class DownloadStore {
  constructor(
    private readonly box: Box,
    private readonly files: Files,
  ) {}

  async load() {
    const keys = (await this.box.keys()).filter((key) => key.startsWith(DOWNLOAD_ENTRY_PREFIX));
    return (await Promise.all(keys.map((key) => this.box.get(key)))).filter(isDownloadEntry);
  }

  /** A record that cannot be written, as on a full disk, is written again with its next change. */
  save(entry: DownloadEntry) {
    return this.box.put(DOWNLOAD_ENTRY_PREFIX + entry.id, entry).catch(ignoreExpectedFailure);
  }

  async hasFile(entry: DownloadEntry) {
    return (await this.files.facts(filePathOf(entry))) !== null;
  }

  /** The files go first, because removing a record needs room on the disk. */
  async delete(entry: DownloadEntry) {
    await this.#deleteFiles((entryId) => entryId === entry.id).catch(ignoreExpectedFailure);
    await this.box.remove(DOWNLOAD_ENTRY_PREFIX + entry.id);
  }

  async deleteOrphans(entries: readonly DownloadEntry[]) {
    const count = await this.#deleteFiles((entryId) => !entries.some(({ id }) => id === entryId));
    if (count > 0) log(`cleanupOrphans removed ${count} orphan file(s)`);
  }

  /** The name of every file of a download, finished or not, begins with its id and a dot. */
  async #deleteFiles(matches: (entryId: string) => boolean) {
    const all = await this.files.list(DOWNLOADS_FOLDER);
    const doomed = all.filter(({ path }) => matches(path.slice(DOWNLOADS_FOLDER.length + 1).split('.')[0]!));
    await Promise.all(doomed.map(({ path }) => this.files.delete(path)));
    return doomed.length;
  }
}
