import type { EpisodeEntry } from '#text/m3u/entry_kind.ts';
import type { ListEncoding } from '#text/m3u/list_encoding.ts';
import type { M3uEntry } from '#text/m3u/m3u_entries.ts';
import type { SeriesRow } from '../catalogue/rows.ts';
import { type catalogueFiles, SHARDS } from './catalogue_files.ts';
import type { FileWrites } from './file_writes.ts';
import { JsonBytes } from './json_bytes.ts';
import { JsonFile } from './json_file.ts';
import type { EntryCategories } from './list_categories.ts';

/** Most lists name the episodes of a series one after another, some take turns between a few. */
const MOST_OPEN = 50;

/** A series that is not written yet. */
interface Gathered {
  group: string;
  row: SeriesRow;
  /** Its episodes as JSON, in playlist order. */
  json: JsonBytes;
  /** By season, then by id: where each stands in `json`. */
  seasons: Map<number, Map<number, { number: number; from: number; to: number }>>;
}

/** What a second pass over the playlist has to know. Both hold ids of series. */
export interface SeriesHints {
  /** Their episodes lie far apart. */
  scattered: ReadonlySet<number>;
  /** Their episodes have nothing but a number at the end of their names. */
  numbered: ReadonlySet<number>;
}

/**
 * Collects episodes into series, and writes a series once enough others have followed it. Keeping all of them
 * would hold most of a long playlist in memory.
 */
export class SeriesFiles {
  /** Series that got more episodes after they had been written. */
  readonly #reopened = new Set<number>();
  /** How many names share all but the number at their end. */
  readonly #numbered = new Map<number, number>();
  readonly #rows = new Map<number, SeriesRow>();
  /** Ordered from least to most recently extended. */
  readonly #open = new Map<number, Gathered>();
  readonly #hints: SeriesHints | undefined;
  readonly #openToTheEnd = new Map<number, Gathered>();
  readonly #rowFile: JsonFile;
  readonly #infoFiles: readonly JsonFile[];
  #last: Gathered | null = null;
  /** The buffer of the last written series, reused for the next one. */
  #spare: JsonBytes | null = null;

  constructor(
    writes: FileWrites,
    paths: Pick<ReturnType<typeof catalogueFiles>, 'series' | 'seriesInfo'>,
    private readonly encoding: ListEncoding,
    hints?: SeriesHints,
  ) {
    this.#hints = hints;
    this.#rowFile = new JsonFile(writes, paths.series, '[]');
    this.#infoFiles = Array.from(
      { length: SHARDS },
      (_, shard) => new JsonFile(writes, paths.seriesInfo(shard), '{}'),
    );
  }

  get count() {
    return this.#rows.size;
  }

  /** Null when the playlist has been read as it should be. */
  findHints(): SeriesHints | null {
    const numbered = [...this.#numbered].flatMap(([id, count]) => (count > 1 ? id : []));
    return this.#reopened.size + numbered.length > 0
      ? { scattered: this.#reopened, numbered: new Set(numbered) }
      : null;
  }

  /** Returns false for a duplicate episode. */
  add(
    { numbered, ...entry }: EpisodeEntry,
    { name, group, logo, address }: M3uEntry,
    id: number,
    categories: EntryCategories,
  ) {
    const { series, episode } = numbered && this.#isNumbered(numbered.series, group) ? numbered : entry;
    const { season, title } = entry;
    // Episodes of one title and group belong together.
    if (this.#last?.row.name !== series || this.#last.group !== group)
      this.#last = this.#turnTo(series, group, categories);
    const { row, json, seasons } = this.#last;
    if (!row.cover && logo.length > 0) row.cover = logo.toString();
    let episodes = seasons.get(season);
    if (!episodes) {
      episodes = new Map();
      seasons.set(season, episodes);
    }
    if (episodes.has(id)) return false;
    const number = episode ?? episodes.size + 1;
    const from = json.length;
    json.raw('{"id":"').digits(id).raw('","episode_num":').digits(number).raw(',"title":');
    if (title === null) json.text(name);
    else json.value(title);
    json.raw(',"container_extension":').value(address.extension || 'mp4');
    json.raw(',"season":').digits(season).raw(',"direct_source":').text(address.text).raw('}');
    episodes.set(id, { number, from, to: json.length });
    return true;
  }

  close() {
    for (const series of [...this.#open.values(), ...this.#openToTheEnd.values()]) this.#write(series);
    for (const row of this.#rows.values()) this.#rowFile.next().value(row);
    for (const file of [this.#rowFile, ...this.#infoFiles]) file.close();
  }

  #isNumbered(series: string, group: string) {
    const id = this.encoding.idOfSeries(series, group);
    if (this.#hints) return this.#hints.numbered.has(id);
    this.#numbered.set(id, (this.#numbered.get(id) ?? 0) + 1);
    return false;
  }

  #turnTo(name: string, group: string, categories: EntryCategories) {
    const id = this.encoding.idOfSeries(name, group);
    const staysOpen = this.#hints?.scattered.has(id) || this.#hints?.numbered.has(id);
    const open = staysOpen ? this.#openToTheEnd : this.#open;
    let series = open.get(id);
    if (!series) {
      if (this.#rows.has(id)) this.#reopened.add(id);
      else this.#rows.set(id, { series_id: id, name, cover: '', ...categories });
      series = { group, row: this.#rows.get(id)!, json: this.#spare ?? new JsonBytes(), seasons: new Map() };
      this.#spare = null;
    }
    open.delete(id);
    open.set(id, series);
    if (this.#open.size > MOST_OPEN) {
      const oldest = this.#open.values().next().value!;
      this.#write(oldest);
      this.#open.delete(oldest.row.series_id);
      oldest.json.clear();
      this.#spare = oldest.json;
    }
    return series;
  }

  /** In the form of an answer to `get_series_info`. */
  #write({ row: { series_id: id, name, cover }, json, seasons }: Gathered) {
    const inOrder = [...seasons].sort(([a], [b]) => a - b);
    const facts = inOrder.map(([season, episodes]) => ({
      season_number: season,
      episode_count: episodes.size,
    }));
    const info = this.#infoFiles[id % SHARDS]!.next();
    info.raw(`"${id}":{"info":`).value({ name, cover }).raw(',"seasons":').value(facts).raw(',"episodes":{');
    inOrder.forEach(([season, episodes], place) => {
      info.raw(`${place > 0 ? ',' : ''}"${season}":[`);
      const list = [...episodes.values()].sort((a, b) => a.number - b.number);
      for (const [at, { from, to }] of list.entries()) info.raw(at > 0 ? ',' : '').part(json, from, to);
      info.raw(']');
    });
    info.raw('}}');
  }
}
