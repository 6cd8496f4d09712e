/*
 * Turns the entries of a playlist into the JSON files of one catalogue folder while the list is
 * still being read. Each entry is classed as channel, film or episode, gets a number and usually a
 * category, and goes as a row to its list and as a pair of number and address to another file. The
 * caller adds all batches and then asks for hints. If there are none, it calls finish; otherwise
 * it starts again with a new writer that is given the hints, because rows already written may
 * carry numbers or series that turned out wrong.
 */
import type { FilePath } from '#platform/contract.ts';
import { EntryIds } from '#text/m3u/entry_ids.ts';
import { entryKind } from '#text/m3u/entry_kind.ts';
import type { ListEncoding } from '#text/m3u/list_encoding.ts';
import type { M3uEntry } from '#text/m3u/m3u_entries.ts';
import type { StreamAddress } from '#text/m3u/stream_address.ts';
import { type CatalogueDirectory, type CatalogueMeta, catalogueFiles, SHARDS } from './catalogue_files.ts';
import type { FileWrites } from './file_writes.ts';
import { JsonBytes } from './json_bytes.ts';
import { JsonFile } from './json_file.ts';
import { ListCategories } from './list_categories.ts';
import { SeriesFiles, type SeriesHints } from './series_files.ts';

/** What the first pass over a playlist finds out only at its end. */
export interface SecondPassHints {
  /** Numbers that mean several streams: see EntryIds. */
  live: ReadonlySet<number>;
  onDemand: ReadonlySet<number>;
  series: SeriesHints | undefined;
}

/** Writes entries as they come. */
export class CatalogueWriter {
  readonly #writes: FileWrites;
  readonly #paths: ReturnType<typeof catalogueFiles>;
  readonly #live: JsonFile;
  readonly #liveUrls: JsonFile;
  readonly #films: JsonFile;
  readonly #series: SeriesFiles;
  readonly #urls: readonly JsonFile[];
  readonly #categories: Readonly<Record<'live' | 'vod' | 'series', ListCategories>>;
  /**
   * Channels are numbered apart from films and episodes, so channel 130 and film 130 can exist
   * side by side.
   */
  readonly #liveIds: EntryIds;
  /** Films and episodes share the files of their addresses. */
  readonly #onDemandIds: EntryIds;
  /**
   * Series are not counted here, because whether an episode opens a new one is known to
   * SeriesFiles.
   */
  readonly #counts = { live: 0, vod: 0, episodes: 0 };

  constructor(
    writes: FileWrites,
    directory: CatalogueDirectory,
    encoding: ListEncoding,
    secondPassHints?: SecondPassHints,
  ) {
    const paths = catalogueFiles(directory);
    this.#writes = writes;
    this.#paths = paths;
    this.#live = new JsonFile(writes, paths.live, '[]');
    this.#liveUrls = new JsonFile(writes, paths.liveUrls, '{}');
    this.#films = new JsonFile(writes, paths.vod, '[]');
    this.#series = new SeriesFiles(writes, paths, encoding, secondPassHints?.series);
    this.#categories = {
      live: new ListCategories(encoding),
      vod: new ListCategories(encoding),
      series: new ListCategories(encoding),
    };
    this.#urls = Array.from({ length: SHARDS }, (_, shard) => new JsonFile(writes, paths.urls(shard), '{}'));
    this.#liveIds = new EntryIds(secondPassHints?.live);
    this.#onDemandIds = new EntryIds(secondPassHints?.onDemand);
  }

  get counts() {
    const { live, vod, episodes } = this.#counts;
    return { live, vod, series: this.#series.count, episodes };
  }

  /** Returns hints when a second pass is needed, and null otherwise. */
  secondPassHints(): SecondPassHints | null {
    // Both sets and the series hints are gathered before deciding, so that a single further pass
    // can settle everything at once.
    const live = this.#liveIds.findShared();
    const onDemand = this.#onDemandIds.findShared();
    const series = this.#series.findHints() ?? undefined;
    return live.size + onDemand.size > 0 || series ? { live, onDemand, series } : null;
  }

  async add(entries: readonly M3uEntry[]) {
    // Entries are added without a pause, and the wait for room comes once per batch. The caller
    // has to await it before adding more, or writes could pile up faster than they are stored.
    for (const entry of entries) this.#add(entry);
    await this.#writes.room();
  }

  /** Flushes the remaining data and then writes the file that marks the catalogue as complete. */
  async finish({ savedAt, key, end }: Pick<CatalogueMeta, 'savedAt' | 'key' | 'end'>) {
    for (const file of [this.#live, this.#liveUrls, this.#films, this.#series, ...this.#urls]) file.close();
    const { live, vod, series } = this.#categories;
    this.#writeWhole(this.#paths.categories, {
      live: live.rows(),
      vod: vod.rows(),
      series: series.rows(),
    });
    // The metadata file makes the folder a catalogue, so it may be queued only after all other
    // files are written. Otherwise a reader could take a half-written folder for a complete one.
    await this.#writes.done();
    const meta: CatalogueMeta = { v: 1, savedAt, key, counts: this.counts, end };
    this.#writeWhole(this.#paths.meta, meta);
    await this.#writes.done();
    return meta.counts;
  }

  #add(entry: M3uEntry) {
    const { address, group, guideId } = entry;
    const kind = entryKind(entry);
    if (kind.kind === 'live') {
      const id = this.#liveIds.idOf(address);
      // Channels without a group are found among all channels.
      const categories = group === '' ? ',"category_id":null' : this.#categories.live.of(group).json;
      // The category is ready JSON that begins with its own comma, either one made for the group
      // or the null above.
      const row = beginRow(this.#live, id, entry, categories);
      row.raw(',"epg_channel_id":').text(guideId).raw('}');
      addUrl(this.#liveUrls, id, address);
      this.#counts.live++;
      return;
    }
    // Films and episodes draw from the same numbers because their addresses go to the same files,
    // where two equal keys would hide one address.
    const id = this.#onDemandIds.idOf(address);
    if (kind.kind === 'film') {
      const row = beginRow(this.#films, id, entry, this.#categories.vod.of(group).json);
      // An address without an extension is listed as "mp4", so this field is never empty.
      row
        .raw(',"container_extension":')
        .value(address.extension || 'mp4')
        .raw('}');
      this.#counts.vod++;
    } else {
      // An episode that the series files already have is neither counted nor given a second
      // address, which keeps the count equal to what is stored.
      const isNew = this.#series.add(kind, entry, id, this.#categories.series.of(group).row);
      if (!isNew) return;
      this.#counts.episodes++;
    }
    // The remainder must be the one that catalogueFiles uses for reading: an id of 130 goes to
    // file 2.
    addUrl(this.#urls[id % SHARDS]!, id, address);
  }

  #writeWhole(path: FilePath, value: object) {
    this.#writes.append(path, new JsonBytes().value(value));
  }
}

/** Writes the fields that channels and films share, and leaves the JSON object open. */
function beginRow(file: JsonFile, id: number, { name, logo }: M3uEntry, categories: string) {
  // The caller adds the fields of its own kind and the closing brace. Name and logo come from the
  // playlist and go through `text`, while `raw` is for finished JSON.
  const row = file.next().raw('{"stream_id":').digits(id);
  row.raw(',"name":').text(name);
  row.raw(',"stream_icon":').text(logo);
  return row.raw(categories);
}

function addUrl(file: JsonFile, id: number, { line }: StreamAddress) {
  // The number is put in quotes because a JSON key has to be a string.
  file.next().raw('"').digits(id).raw('":').text(line);
}
