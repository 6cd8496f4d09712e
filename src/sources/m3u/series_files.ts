import type { SeriesRow } from '../catalogue/rows.ts';
import { stableNumber } from '../stable_number.ts';
import { type catalogueFiles, SHARDS } from './catalogue_files.ts';
import type { EntryKind } from './entry_kind.ts';
import type { FileWrites } from './file_writes.ts';
import { JsonFile } from './json_file.ts';
import type { M3uEntry } from './m3u_entries.ts';
import { ownText } from './own_text.ts';

/** Most lists name the episodes of a series one after another, some take turns between a few. */
const MOST_OPEN = 50;

/** By season, then by id; each is the JSON of an episode. */
type Seasons = Map<number, Map<number, { number: number; json: string }>>;

/**
 * Gathers episodes to series and writes each series when others have come since: all of them in memory would be most
 * of a long playlist.
 */
export class SeriesFiles {
  /** Series that went on after they were written. */
  readonly found = new Set<number>();
  readonly #rows = new Map<number, SeriesRow>();
  /** The one that went on last stands last. */
  readonly #open = new Map<number, Seasons>();
  readonly #scattered: ReadonlySet<number>;
  readonly #scatteredSeasons = new Map<number, Seasons>();
  readonly #rowFile: JsonFile;
  readonly #infoFiles: readonly JsonFile[];

  /** `scattered` are the series that an earlier reading found. */
  constructor(
    writes: FileWrites,
    paths: Pick<ReturnType<typeof catalogueFiles>, 'series' | 'seriesInfo'>,
    scattered: ReadonlySet<number> = new Set(),
  ) {
    this.#scattered = scattered;
    this.#rowFile = new JsonFile(writes, paths.series, '[]');
    this.#infoFiles = Array.from(
      { length: SHARDS },
      (_, shard) => new JsonFile(writes, paths.seriesInfo(shard), '{}'),
    );
  }

  get count() {
    return this.#rows.size;
  }

  /** Answers false for an episode that is there already. */
  add(
    { series, season, episode, title }: Extract<EntryKind, { kind: 'episode' }>,
    { group, logo, address }: M3uEntry,
    id: number,
    categoryId: string | null,
  ) {
    // Episodes of one title and group belong together.
    const seriesId = stableNumber(`${group}\n${series}`);
    const seasons = this.#seasonsOf(seriesId);
    let row = this.#rows.get(seriesId);
    if (!row) {
      row = { series_id: seriesId, name: ownText(series), cover: '', category_id: categoryId };
      this.#rows.set(seriesId, row);
    }
    if (!row.cover) row.cover = ownText(logo);
    let episodes = seasons.get(season);
    if (!episodes) {
      episodes = new Map();
      seasons.set(season, episodes);
    }
    if (episodes.has(id)) return false;
    const number = episode ?? episodes.size + 1;
    const json = JSON.stringify({
      id: String(id),
      episode_num: number,
      title,
      container_extension: address.extension || 'mp4',
      season,
      direct_source: address.text,
    });
    episodes.set(id, { number, json });
    return true;
  }

  encode() {
    for (const file of this.#infoFiles) file.encode();
  }

  close() {
    for (const [id, seasons] of [...this.#open, ...this.#scatteredSeasons]) this.#write(id, seasons);
    for (const row of this.#rows.values()) this.#rowFile.add(JSON.stringify(row));
    for (const file of [this.#rowFile, ...this.#infoFiles]) file.close();
  }

  #seasonsOf(id: number) {
    const gathered = this.#scattered.has(id) ? this.#scatteredSeasons : this.#open;
    let seasons = gathered.get(id);
    if (!seasons) {
      if (this.#rows.has(id)) this.found.add(id);
      seasons = new Map();
    }
    gathered.delete(id);
    gathered.set(id, seasons);
    if (this.#open.size > MOST_OPEN) {
      const [oldest] = this.#open;
      this.#write(...oldest!);
      this.#open.delete(oldest![0]);
    }
    return seasons;
  }

  #write(id: number, seasons: Seasons) {
    this.#infoFiles[id % SHARDS]!.add(`"${id}":${infoJson(this.#rows.get(id)!, seasons)}`);
  }
}

/** In the form of an answer to `get_series_info`. */
function infoJson({ name, cover }: SeriesRow, seasons: Seasons) {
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
