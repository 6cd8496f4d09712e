import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { HOUR_MS } from '../days.ts';
import { ageOf, cacheKey, ttlFor } from './cache_type.ts';
import { CATALOGUE_TYPES, canStartCatalogueKey, catalogueKindOfKey } from './catalogue_keys.ts';

const FOLDER = 'cache/catalog_cache';
/** Long enough for the slowest write; a staged file of that age was left by a process that ended. */
const ABANDONED_MS = HOUR_MS;

const fileNameOf = (key: string) => key.replace(/[^\w.-]/g, '_');

/** The files that hold the lists of the catalogue, one for each key. */
export class CatalogueFolder {
  #writeGeneration = 0;
  #sizeBytes: number | null = null;
  #stagedFiles = 0;
  readonly #moves = new Set<Promise<void>>();

  constructor(
    private readonly files: Files,
    private readonly now: () => number = Date.now,
  ) {}

  /** Increases with every deletion. A file staged under an older generation is never committed. */
  get writeGeneration() {
    return this.#writeGeneration;
  }

  catalogueFilePath(key: string): FilePath {
    return `${FOLDER}/${fileNameOf(key)}.json`;
  }

  /** Where a new list of that key is written; `commit` moves it into place. */
  stagingPath(key: string): FilePath {
    const microseconds = Math.floor(this.now()) * 1000 + (this.#stagedFiles++ % 1000);
    return `${this.catalogueFilePath(key)}.${microseconds}.tmp`;
  }

  /** Makes a list as young as if it had just been written. Returns false when there is none. */
  async renewList(key: string) {
    return this.files.touch(this.catalogueFilePath(key), this.now()).then(
      () => true,
      () => false,
    );
  }

  /** Null when there is none. */
  async catalogueCacheFileAge(key: string) {
    const kind = catalogueKindOfKey(key);
    const facts = kind && (await this.files.facts(this.catalogueFilePath(key)).catch(() => null));
    return facts && ageOf(CATALOGUE_TYPES[kind], facts.modifiedAt, this.now());
  }

  /** The age of the newest list of a playlist; null when there is none. */
  async newestListAge(playlistId: string) {
    const keys = Object.values(CATALOGUE_TYPES).map((type) => cacheKey(type, playlistId));
    const ages = await Promise.all(keys.map((key) => this.catalogueCacheFileAge(key)));
    const known = ages.filter((age) => age !== null);
    return known.length > 0 ? Math.min(...known) : null;
  }

  /** `generation` is the one from before the list was written. */
  async commit(stagedPath: FilePath, path: FilePath, generation: number) {
    if (generation !== this.#writeGeneration) return this.discardStagedFile(stagedPath);
    const move = this.files.move(stagedPath, path).catch(() => this.discardStagedFile(stagedPath));
    this.#moves.add(move);
    await move;
    this.#moves.delete(move);
  }

  async discardStagedFile(stagedPath: FilePath | null) {
    if (stagedPath) await this.#delete(stagedPath);
  }

  async deleteCatalogueFile(key: string) {
    await this.#outdateWrites();
    await this.deleteList(this.catalogueFilePath(key));
  }

  /** Writes that are under way are still committed. */
  async deleteList(path: FilePath) {
    await this.#delete(path);
  }

  async deleteCatalogueFilesByPrefix(prefix: string) {
    if (!canStartCatalogueKey(prefix)) return;
    await this.#outdateWrites();
    // With the lists go those that were still being written when the application ended.
    for (const { path } of await this.files.list(FOLDER).catch(() => [])) {
      const name = path.slice(FOLDER.length + 1);
      if (catalogueKindOfKey(name) && name.startsWith(fileNameOf(prefix))) await this.#delete(path);
    }
  }

  /** Writes that are under way are still committed, because they may be this playlist's. */
  async deleteListsOfOthers(playlistId: string) {
    const others = (await this.#lists()).filter(({ key }) => !key.endsWith(fileNameOf(playlistId)));
    await Promise.all(others.map(({ path }) => this.#delete(path)));
  }

  /** Deletes the lists of other playlists that are no longer fresh. Those of the active one stay, however old they are. */
  async sweepCatalogueFiles(activePlaylistId: string) {
    const outdated = (await this.#lists()).filter(
      ({ path, type, ageMs }) =>
        !path.endsWith(`${fileNameOf(activePlaylistId)}.json`) && ageMs >= ttlFor(type),
    );
    const abandoned = (await this.files.list(FOLDER).catch(() => [])).filter(
      (file) => file.path.endsWith('.tmp') && this.now() - file.modifiedAt > ABANDONED_MS,
    );
    const deleted = await Promise.all([...outdated, ...abandoned].map(({ path }) => this.#delete(path)));
    return deleted.filter(Boolean).length;
  }

  /** Makes every list so old that it is read anew. Until then it can still be shown. */
  async outdateLists() {
    for (const { path, type, ageMs } of await this.#lists())
      if (ageMs < ttlFor(type)) await this.files.touch(path, this.now() - ttlFor(type));
  }

  /** The total size of all files. */
  async computeCatalogueCacheSize() {
    try {
      const found = await this.files.list(FOLDER, { deep: true });
      this.#sizeBytes = found.reduce((sum, { isFolder, bytes }) => sum + (isFolder ? 0 : bytes), 0);
    } catch {
      // The last known size is a better answer than none.
      this.#sizeBytes ??= 0;
    }
    return this.#sizeBytes;
  }

  async #lists() {
    const found = await this.files.list(FOLDER).catch(() => []);
    return found.flatMap((file) => {
      // Earlier versions kept a second copy of the channels, which ended with ".packed".
      const key = /([^/]+)\.json(\.packed)?$/.exec(file.path)?.[1] ?? '';
      const kind = catalogueKindOfKey(key);
      if (!kind) return [];
      const type = CATALOGUE_TYPES[kind];
      return [{ path: file.path, key, type, ageMs: ageOf(type, file.modifiedAt, this.now()) }];
    });
  }

  /** Waits for running commits, whose files would otherwise survive the deletion. */
  async #outdateWrites() {
    this.#writeGeneration++;
    await Promise.all(this.#moves);
  }

  /** A file that cannot be deleted now is removed by a later sweep. */
  #delete(path: FilePath) {
    return this.files.delete(path).then(
      () => true,
      () => false,
    );
  }
}
