/*
 * Sorts playlist entries into channels, films and episodes and writes them into one folder as
 * JSON. Rows of channels and films, and the addresses of all three, flow into growing files with
 * each batch given to `add`, while series gather in a map until `finish` writes them. The caller
 * awaits each `add`, then reads `sharedNumbers`: null means that `finish` can follow, anything
 * else that a new writer has to go through the entries again with those numbers. All files share
 * one `FileWrites`, which holds the caller back when the disk falls behind.
 */
import type { FilePath } from '../../platform/contract.ts';
import type { CategoryRow, SeriesRow } from '../catalogue/rows.ts';
import { stableNumber } from '../stable_number.ts';
import { type CatalogueDirectory, type CatalogueMeta, catalogueFiles, SHARDS } from './catalogue_files.ts';
import { EntryIds } from './entry_ids.ts';
import { type EntryKind, entryKind } from './entry_kind.ts';
import type { FileWrites } from './file_writes.ts';
import { JsonFile } from './json_file.ts';
import type { M3uEntry } from './m3u_entries.ts';

type Categories = Map<string, CategoryRow>;
type EpisodeEntry = Extract<EntryKind, { kind: 'episode' }>;
/**
 * The row goes into the list of series; the seasons only go into the info files.
 */
interface Series {
  row: SeriesRow;
  /** By season, then by id; each is the JSON of an episode. */
  seasons: Map<number, Map<number, { number: number; json: string }>>;
}
/** Numbers that mean several streams: see EntryIds. */
export interface SharedNumbers {
  live: ReadonlySet<number>;
  onDemand: ReadonlySet<number>;
}

/** Writes entries as they come. Only series wait in memory, because their episodes can stand anywhere. */
export class CatalogueWriter {
  readonly #writes: FileWrites;
  readonly #paths: ReturnType<typeof catalogueFiles>;
  readonly #live: JsonFile;
  readonly #liveUrls: JsonFile;
  readonly #films: JsonFile;
  readonly #urls: JsonFile[];
  /**
   * The files that `add` fills. `finish` closes them together with those it opens itself.
   */
  readonly #growing: readonly JsonFile[];
  readonly #categories = {
    live: new Map() as Categories,
    vod: new Map() as Categories,
    series: new Map() as Categories,
  };
  /**
   * By the number that `#seriesOf` makes of group and name. `finish` empties it.
   */
  readonly #series = new Map<number, Series>();
  readonly #liveIds: EntryIds;
  /** Films and episodes share the files of their addresses. */
  readonly #onDemandIds: EntryIds;
  readonly counts = { live: 0, vod: 0, series: 0, episodes: 0 };

  constructor(writes: FileWrites, directory: CatalogueDirectory, shared?: SharedNumbers) {
    this.#writes = writes;
    this.#paths = catalogueFiles(directory);
    this.#live = this.#open(this.#paths.live, '[]');
    this.#liveUrls = this.#open(this.#paths.liveUrls, '{}');
    this.#films = this.#open(this.#paths.vod, '[]');
    // An address lies in the file with the place `id % SHARDS`, so a reader has to load only that
    // one to find it.
    this.#urls = Array.from({ length: SHARDS }, (_, shard) => this.#open(this.#paths.urls(shard), '{}'));
    this.#growing = [this.#live, this.#liveUrls, this.#films, ...this.#urls];
    // Without `shared` every number of the provider counts as it stands. With it, a number in the
    // set gives way to one made from the address.
    this.#liveIds = new EntryIds(shared?.live);
    this.#onDemandIds = new EntryIds(shared?.onDemand);
  }

  async add(entries: readonly M3uEntry[]) {
    for (const entry of entries) {
      const kind = entryKind(entry);
      if (kind.kind === 'live') this.#addChannel(entry);
      else if (kind.kind === 'film') this.#addFilm(entry);
      else this.#addEpisode(entry, kind);
    }
    // Texts become bytes after each batch, so that no long strings pile up. Then `room` waits for
    // the oldest writes while more than 4 MiB are under way.
    for (const file of this.#growing) file.encode();
    await this.#writes.room();
  }

  /** Not null when the entries have to be written anew, because some of their numbers mean several streams. */
  get sharedNumbers(): SharedNumbers | null {
    // Tells the whole truth only after the last `add`, since a later entry can still clash with an
    // earlier one.
    const [live, onDemand] = [this.#liveIds.found, this.#onDemandIds.found];
    return live.size + onDemand.size > 0 ? { live, onDemand } : null;
  }

  /** All that is left, and then the file that makes the folder a catalogue. */
  async finish({ savedAt, key }: Pick<CatalogueMeta, 'savedAt' | 'key'>) {
    const infos = Array.from({ length: SHARDS }, (_, shard) =>
      this.#open(this.#paths.seriesInfo(shard), '{}'),
    );
    const rows = this.#open(this.#paths.series, '[]');
    // Each series leaves the map as soon as its text is made, so memory shrinks while the info
    // files grow. Deleting the current entry does not disturb the loop over a Map. It also means
    // that `finish` works only once.
    for (const [id, series] of this.#series) {
      rows.add(JSON.stringify(series.row));
      const shard = infos[id % SHARDS]!;
      shard.add(`"${id}":${seriesInfoJson(series)}`);
      shard.encode();
      this.#series.delete(id);
      await this.#writes.room();
    }
    // `close` adds the last bracket and sends what is still held. Until then none of these files
    // is valid JSON.
    for (const file of [...this.#growing, rows, ...infos]) file.close();
    const { live, vod, series } = this.#categories;
    this.#writeWhole(this.#paths.categories, {
      live: [...live.values()],
      vod: [...vod.values()],
      series: [...series.values()],
    });
    // Everything else has to be on the disk before the meta file is begun. A failed write rejects
    // here, and the folder stays without one.
    await this.#writes.done();
    const meta: CatalogueMeta = { v: 1, savedAt, key, counts: this.counts };
    this.#writeWhole(this.#paths.meta, meta);
    await this.#writes.done();
    return this.counts;
  }

  #addChannel({ address, guideId, ...entry }: M3uEntry) {
    const id = this.#liveIds.idOf(address);
    const categoryId = categoryIdOf(this.#categories.live, entry.group);
    // `rowFacts` comes without braces, so that each kind can add its own last field. A channel
    // that is listed twice gives two rows, and its key stands twice among the addresses, where
    // `JSON.parse` keeps the last.
    this.#live.add(`{${rowFacts(id, entry, categoryId)},"epg_channel_id":${JSON.stringify(guideId)}}`);
    this.#liveUrls.add(urlJson(id, address.text));
    this.counts.live++;
  }

  #addFilm({ address, ...entry }: M3uEntry) {
    const id = this.#onDemandIds.idOf(address);
    const categoryId = categoryIdOf(this.#categories.vod, entry.group);
    const container = JSON.stringify(address.extension || 'mp4');
    this.#films.add(`{${rowFacts(id, entry, categoryId)},"container_extension":${container}}`);
    this.#urls[id % SHARDS]!.add(urlJson(id, address.text));
    this.counts.vod++;
  }

  #addEpisode(entry: M3uEntry, { series: name, season, episode, title }: EpisodeEntry) {
    const series = this.#seriesOf(name, entry);
    let episodes = series.seasons.get(season);
    if (!episodes) {
      episodes = new Map();
      series.seasons.set(season, episodes);
    }
    const id = this.#onDemandIds.idOf(entry.address);
    // The same stream again in the same season is dropped before it is counted or its address
    // written. In another season it is kept.
    if (episodes.has(id)) return;
    // Without a number the entry takes the next place by count, not by the highest number: in a
    // season that holds only episode 7 it becomes 2.
    const number = episode ?? episodes.size + 1;
    const json = JSON.stringify({
      id: String(id),
      episode_num: number,
      title,
      container_extension: entry.address.extension || 'mp4',
      season,
      direct_source: entry.address.text,
    });
    episodes.set(id, { number, json });
    this.#urls[id % SHARDS]!.add(urlJson(id, entry.address.text));
    this.counts.episodes++;
  }

  /** Episodes of one title and group belong together. */
  #seriesOf(name: string, { group, logo }: M3uEntry) {
    // Entries are cut from single lines, so neither part holds a line end and the two cannot run
    // together. The same name in two groups makes two series.
    const id = stableNumber(`${group}\n${name}`);
    let series = this.#series.get(id);
    if (!series) {
      const categoryId = categoryIdOf(this.#categories.series, group);
      series = {
        row: { series_id: id, name: ownText(name), cover: ownText(logo), category_id: categoryId },
        seasons: new Map(),
      };
      this.#series.set(id, series);
      this.counts.series++;
    }
    // The first logo that is not empty stays; later episodes only fill a gap.
    series.row.cover ||= ownText(logo);
    return series;
  }

  #open(path: FilePath, brackets: '[]' | '{}') {
    return new JsonFile(this.#writes, path, brackets);
  }

  /**
   * Appends like all other writes, so the file must not exist yet. `buildCatalogue` deletes the
   * folder before it makes a writer.
   */
  #writeWhole(path: FilePath, value: object) {
    this.#writes.append(path, new TextEncoder().encode(JSON.stringify(value)));
  }
}

/** Text by text: hundreds of thousands of rows take a third less time than as objects. */
const rowFacts = (id: number, { name, logo }: Pick<M3uEntry, 'name' | 'logo'>, categoryId: string | null) =>
  `"stream_id":${id},"name":${JSON.stringify(name)},"stream_icon":${JSON.stringify(logo)},"category_id":${categoryId && `"${categoryId}"`}`;

const urlJson = (id: number, address: string) => `"${id}":${JSON.stringify(address)}`;

/** A word cut out of a long text keeps all of it in memory; a copy does not. */
const ownText = (word: string): string => JSON.parse(JSON.stringify(word));

/**
 * The id comes from the name alone, so a group has the same one among channels, films and series.
 * An entry without a group has no category.
 */
function categoryIdOf(categories: Categories, group: string) {
  if (group === '') return null;
  let category = categories.get(group);
  if (!category) {
    const name = ownText(group);
    category = { category_id: String(stableNumber(name)), category_name: name };
    // The key is the copy too: `group` itself would keep the long text in memory.
    categories.set(name, category);
  }
  return category.category_id;
}

/** In the form of an answer to `get_series_info`. */
function seriesInfoJson({ row: { name, cover }, seasons }: Series) {
  // By number, since seasons come in the order of the playlist: 10, 2, 1 becomes 1, 2, 10. Below,
  // episodes with equal numbers keep their order, because the sort is stable.
  const inOrder = [...seasons].sort(([a], [b]) => a - b);
  const facts = inOrder.map(([season, episodes]) => ({
    season_number: season,
    episode_count: episodes.size,
  }));
  const lists = inOrder.map(([season, episodes]) => {
    const list = [...episodes.values()].sort((a, b) => a.number - b.number);
    return `"${season}":[${list.map(({ json }) => json).join(',')}]`;
  });
  return `{"info":${JSON.stringify({ name, cover })},"seasons":${JSON.stringify(facts)},"episodes":{${lists.join(',')}}}`;
}
