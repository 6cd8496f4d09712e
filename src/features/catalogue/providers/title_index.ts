import { TimeSlices } from '#core/time_slices.ts';
import type { SeriesItem, VodMovie } from '#sources/catalogue/records.ts';
import type { SourceWork } from '#sources/source_work.ts';
import { flattenVariantNames, rankVariantLanguages } from '#text/language_rank.ts';
import { isLatinName } from './title_rows.ts';

type Title = VodMovie | SeriesItem;

/** Lists up to this length are indexed without a worker. */
const MOST_TITLES_IN_PLACE = 1000;
const TITLES_PER_JOB = 4000;

export const idOfTitle = (title: Title) => ('streamId' in title ? title.streamId : title.seriesId);
export const nameOfTitle = (title: Title) => ('displayName' in title && title.displayName) || title.name;

/**
 * Indexes titles by TMDB id and by `titleMatchKey`. When several share one, the best language rank wins, then the most
 * versions. It holds only ids, so it keeps no list alive.
 */
export class TitleIndex {
  readonly #ids: number[] = [];
  readonly #ranks: number[] = [];
  readonly #versions: number[] = [];
  /** Both maps hold positions in the three arrays above. */
  readonly #byTmdbId = new Map<number, number>();
  readonly #byKey = new Map<string, number>();

  readonly #foreign = new Set<number>();

  private constructor(readonly uiLanguage: string) {}

  /** Keys and ranks of long lists are computed in a worker. Returns null as soon as `isWanted` returns false. */
  static async build(
    titles: readonly Title[],
    uiLanguage: string,
    work: Pick<SourceWork, 'run'>,
    isWanted: () => boolean,
  ) {
    const index = new TitleIndex(uiLanguage);
    const slices = new TimeSlices();
    for (let from = 0; from < titles.length; from += TITLES_PER_JOB) {
      const some = titles.slice(from, from + TITLES_PER_JOB);
      const request = { ...namesOf(some), uiLanguage };
      const isShort = titles.length <= MOST_TITLES_IN_PLACE;
      const facts = isShort ? rankVariantLanguages(request) : await work.run('rankTitles', request);
      if (!isWanted()) return null;
      some.forEach((title, at) => void index.#add(title, facts.keys[at]!, facts.ranks[at]!));
      await slices.rest();
    }
    return index;
  }

  idByTmdbId(tmdbId: number) {
    return this.#ids[this.#byTmdbId.get(tmdbId) ?? -1] ?? null;
  }

  idByTitleKey(key: string) {
    return this.#ids[this.#byKey.get(key) ?? -1] ?? null;
  }

  /** True for titles aimed at a market with a non-Latin script. */
  isForeign(id: number) {
    return this.#foreign.has(id);
  }

  #add(title: Title, key: string, rank: number) {
    if (!isLatinName(nameOfTitle(title))) this.#foreign.add(idOfTitle(title));
    const place = this.#ids.push(idOfTitle(title)) - 1;
    this.#ranks.push(rank);
    this.#versions.push(title.resolutions.length);
    if (title.tmdbId !== null && title.tmdbId > 0) this.#offer(this.#byTmdbId, title.tmdbId, place);
    if (key !== '') this.#offer(this.#byKey, key, place);
  }

  #offer<Key>(places: Map<Key, number>, key: Key, place: number) {
    const holder = places.get(key);
    const isBetter =
      holder === undefined ||
      this.#ranks[place]! < this.#ranks[holder]! ||
      (this.#ranks[place] === this.#ranks[holder] && this.#versions[place]! > this.#versions[holder]!);
    if (isBetter) places.set(key, place);
  }
}

const namesOf = (titles: readonly Title[]) => ({
  titles: titles.map(nameOfTitle),
  ...flattenVariantNames(
    titles,
    ({ rawNames }) => rawNames,
    ({ rawName, name }) => rawName ?? name,
  ),
});
