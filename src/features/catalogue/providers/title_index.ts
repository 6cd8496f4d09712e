import { TimeSlices } from '#core/time_slices.ts';
import type { SeriesItem, VodMovie } from '#sources/catalogue/records.ts';
import type { SourceWork } from '#sources/source_work.ts';
import { flattenVariantNames, rankVariantLanguages } from '#text/language_rank.ts';
import { isLatinName } from './title_rows.ts';

type Title = VodMovie | SeriesItem;

/** What the page works through without a worker. */
const MOST_TITLES_IN_PLACE = 1000;
const TITLES_A_QUESTION = 4000;

export const idOfTitle = (title: Title) => ('streamId' in title ? title.streamId : title.seriesId);
export const nameOfTitle = (title: Title) => ('displayName' in title && title.displayName) || title.name;

/**
 * The titles of a list by TMDB id and by `titleMatchKey`. Several can share one: the one whose name suits the viewer's
 * language best has it, then the one with the most versions. Holds ids only, so that it keeps no list alive.
 */
export class TitleIndex {
  readonly #ids: number[] = [];
  readonly #ranks: number[] = [];
  readonly #versions: number[] = [];
  /** Both lead to places in the three above. */
  readonly #byTmdbId = new Map<number, number>();
  readonly #byKey = new Map<string, number>();

  readonly #foreign = new Set<number>();

  private constructor(readonly uiLanguage: string) {}

  /** Keys and ranks of long lists come from a worker. Null when `isWanted` says no on the way. */
  static async build(
    titles: readonly Title[],
    uiLanguage: string,
    work: Pick<SourceWork, 'run'>,
    isWanted: () => boolean,
  ) {
    const index = new TitleIndex(uiLanguage);
    const slices = new TimeSlices();
    for (let from = 0; from < titles.length; from += TITLES_A_QUESTION) {
      const some = titles.slice(from, from + TITLES_A_QUESTION);
      const question = { ...namesOf(some), uiLanguage };
      const isShort = titles.length <= MOST_TITLES_IN_PLACE;
      const facts = isShort ? rankVariantLanguages(question) : await work.run('rankTitles', question);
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

  /** Of a market that writes in other letters. */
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
