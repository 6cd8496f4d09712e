import { DAY_MS, HOUR_MS } from '#core/days.ts';
import { parseJson } from '#core/parse_json.ts';
import { orNull } from '#core/services/failure.ts';
import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import type { ShorterSize } from '#text/provider_answer.ts';
import type { KnownPlaylist } from './build_catalogue.ts';
import { type CatalogueDirectory, type CatalogueMeta, catalogueFiles } from './catalogue_files.ts';

const ROOT = 'cache/m3u_catalogs';
/** So long a playlist that is not active keeps its catalogue. */
const LEFT_MS = 7 * DAY_MS;
/** Longer than any download takes, so an unfinished folder of this age was left by a process that ended. */
const ABANDONED_MS = 6 * HOUR_MS;

export interface ShelvedCatalogue {
  directory: CatalogueDirectory;
  savedAt: number;
}

/**
 * The catalogues on the disk: a folder per playlist with a subfolder per import. A new import takes over
 * atomically without disturbing readers of the previous one.
 */
export class CatalogueShelf {
  constructor(
    private readonly files: Files,
    private readonly now: () => number,
  ) {}

  /** `key` identifies the playlist. */
  async newest(key: string): Promise<ShelvedCatalogue | null> {
    const { whole } = await this.#catalogues(`${ROOT}/${key}`);
    return whole[0] ?? null;
  }

  /** What the newest catalogue of a playlist holds, however old it is. */
  async known(key: string): Promise<KnownPlaylist | null> {
    const newest = await this.newest(key);
    if (!newest) return null;
    const { directory } = newest;
    const paths = catalogueFiles(directory);
    const read = async (path: FilePath) => parseJson(new TextDecoder().decode(await this.files.read(path)));
    const { counts, end } = (await read(paths.meta)) as CatalogueMeta;
    const shorter = (await read(paths.shorter).catch(orNull)) as ShorterSize | null;
    return { directory, size: { ...counts, ...(end && { end }) }, shorter };
  }

  /** The place for a new catalogue. It counts as the newest even if the clock has been set back since the last one. */
  async placeFor(key: string): Promise<ShelvedCatalogue> {
    const last = await this.newest(key).catch(orNull);
    const savedAt = Math.max(this.now(), (last?.savedAt ?? 0) + 1);
    // Two pages can read the same playlist at the same time.
    return { directory: `${ROOT}/${key}/${savedAt}-${crypto.randomUUID().slice(0, 8)}`, savedAt };
  }

  /** Keeps the newest catalogue of each playlist: that of the active one, whose key this is, until there is another. */
  async tidy(activeKey: string | null = null) {
    for (const { path } of await this.files.list(ROOT)) {
      const { whole, unfinished } = await this.#catalogues(path);
      const olderThan = (ms: number) => (one: ShelvedCatalogue) => this.now() - one.savedAt > ms;
      const outdated = [
        ...whole.slice(1),
        ...(path === `${ROOT}/${activeKey}` ? [] : whole.slice(0, 1).filter(olderThan(LEFT_MS))),
        ...unfinished.filter(olderThan(ABANDONED_MS)),
      ];
      for (const { directory } of outdated) await this.files.delete(directory);
    }
  }

  /** Deletes every catalogue of one playlist. */
  remove(key: string) {
    return this.files.delete(`${ROOT}/${key}`);
  }

  clear() {
    return this.files.delete(ROOT);
  }

  /** The newest first. */
  async #catalogues(folder: FilePath) {
    const found = (await this.files.list(folder)).map(({ path, isFolder }) => ({
      directory: path,
      isFolder,
      savedAt: Number.parseInt(path.slice(folder.length + 1), 10) || 0,
    }));
    found.sort((a, b) => b.savedAt - a.savedAt);
    // The folder can also hold a downloaded playlist file, which earlier versions wrote.
    const metas = await Promise.all(
      found.map(({ directory, isFolder }) =>
        isFolder ? this.files.facts(catalogueFiles(directory).meta) : null,
      ),
    );
    return {
      whole: found.filter((_, index) => metas[index]),
      unfinished: found.filter((_, index) => !metas[index]),
    };
  }
}
