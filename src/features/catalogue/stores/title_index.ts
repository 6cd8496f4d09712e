import { TimeSlices } from '#core/time_slices.ts';
import type { Film, Series } from '#provider/catalogue/records.ts';
import type { ProviderWork } from '#provider/provider_work.ts';
import { flattenVariantNames, rankVariantLanguages } from '#text/language_rank.ts';
import { isLatinName } from './title_rows.ts';

/** A film or a series of the playlist. */
export type CatalogueTitle = Film | Series;

/** Lists up to this length are indexed without a worker. */
const MOST_TITLES_IN_PLACE = 1000;
const TITLES_PER_JOB = 4000;

export const isSeriesItem = (title: CatalogueTitle): title is Series => 'seriesId' in title;
export const idOfTitle = (title: CatalogueTitle) => (isSeriesItem(title) ? title.seriesId : title.streamId);
export const nameOfTitle = (title: CatalogueTitle) =>
  ('displayName' in title && title.displayName) || title.name;

/** Most keys have one title, and an array for each of them would double the memory of the index. */
type Positions<Key> = Map<Key, number | number[]>;

/**
 * Indexes titles by TMDB id and by `titleLookupKey`. Titles that share one are all kept: the best language rank comes
 * first, then the most versions.
 */
export class TitleIndex<Title extends CatalogueTitle> {
  readonly #ranks: number[] = [];
  readonly #byTmdbId: Positions<number> = new Map();
  readonly #byKey: Positions<string> = new Map();
  readonly #byMainKey: Positions<string> = new Map();
  readonly #foreign = new Set<number>();

  private constructor(
    readonly titles: readonly Title[],
    readonly uiLanguage: string,
  ) {}

  /** Keys and ranks of long lists are computed in a worker. Returns null as soon as `isWanted` returns false. */
  static async build<Title extends CatalogueTitle>(
    titles: readonly Title[],
    uiLanguage: string,
    work: Pick<ProviderWork, 'run'>,
    isWanted: () => boolean,
  ) {
    const index = new TitleIndex(titles, uiLanguage);
    const slices = new TimeSlices();
    for (let from = 0; from < titles.length; from += TITLES_PER_JOB) {
      const request = { ...namesOf(titles.slice(from, from + TITLES_PER_JOB)), uiLanguage };
      const isShort = titles.length <= MOST_TITLES_IN_PLACE;
      const keyed = isShort ? rankVariantLanguages(request) : await work.run('rankTitles', request);
      if (!isWanted()) return null;
      for (const [at, key] of keyed.keys.entries()) {
        index.#add(from + at, key, keyed.mainKeys[at]!, keyed.ranks[at]!);
        const wholeKey = keyed.wholeKeys[at]!;
        if (wholeKey !== '' && wholeKey !== key) addPosition(index.#byKey, wholeKey, from + at);
      }
      await slices.rest();
    }
    return index;
  }

  withTmdbId(tmdbId: number) {
    return this.#bestFirst(this.#byTmdbId.get(tmdbId));
  }

  withTitleKey(key: string) {
    return this.#bestFirst(this.#byKey.get(key));
  }

  /** Takes the key of what stands in front of a subtitle. */
  withMainTitleKey(key: string) {
    return this.#bestFirst(this.#byMainKey.get(key));
  }

  /** True for titles aimed at a market with a non-Latin script. */
  isForeign(id: number) {
    return this.#foreign.has(id);
  }

  #add(position: number, key: string, mainKey: string, rank: number) {
    const title = this.titles[position]!;
    if (!isLatinName(nameOfTitle(title))) this.#foreign.add(idOfTitle(title));
    this.#ranks.push(rank);
    if (title.tmdbId !== null && title.tmdbId > 0) addPosition(this.#byTmdbId, title.tmdbId, position);
    if (key !== '') addPosition(this.#byKey, key, position);
    if (mainKey !== '') addPosition(this.#byMainKey, mainKey, position);
  }

  #bestFirst(positions: number | number[] | undefined): Title[] {
    if (positions === undefined) return [];
    if (typeof positions === 'number') return [this.titles[positions]!];
    return bestFirst(positions, this.titles, this.#ranks);
  }
}

/** Orders a few titles like the index, for lookups while it is being built. */
export const bestTitlesFirst = <Title extends CatalogueTitle>(titles: readonly Title[], uiLanguage: string) =>
  bestFirst([...titles.keys()], titles, rankVariantLanguages({ ...namesOf(titles), uiLanguage }).ranks);

/** Sorts the positions in place. */
function bestFirst<Title extends CatalogueTitle>(
  positions: number[],
  titles: readonly Title[],
  ranks: readonly number[],
) {
  const versions = (position: number) => titles[position]!.versions.length;
  return positions
    .sort((a, b) => ranks[a]! - ranks[b]! || versions(b) - versions(a))
    .map((position) => titles[position]!);
}

function addPosition<Key>(positions: Positions<Key>, key: Key, position: number) {
  const held = positions.get(key);
  if (Array.isArray(held)) held.push(position);
  else positions.set(key, held === undefined ? position : [held, position]);
}

const namesOf = (titles: readonly CatalogueTitle[]) => ({
  titles: titles.map(nameOfTitle),
  ...flattenVariantNames(
    titles,
    ({ rawNames }) => rawNames,
    ({ rawName, name }) => rawName ?? name,
  ),
});
