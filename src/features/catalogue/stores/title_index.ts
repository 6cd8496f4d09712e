import { TimeSlices } from '#core/time_slices.ts';
import type { Film, Series } from '#provider/catalogue/records.ts';
import type { ProviderWork } from '#provider/provider_work.ts';
import { indexKeysOf } from '#text/title_keys.ts';
import { Positions } from './positions.ts';

/** A film or a series of the playlist. */
export type CatalogueTitle = Film | Series;

/** Lists up to this length are indexed without a worker. */
const MOST_TITLES_IN_PLACE = 1000;
const TITLES_PER_JOB = 4000;

export const nameOfTitle = (title: CatalogueTitle) =>
  ('displayName' in title && title.displayName) || title.name;

/** Arabic, Devanagari, Thai, kana, Chinese and Hangul. */
const OTHER_SCRIPT =
  /[\u0600-\u06FF\u0750-\u077F\u08A0-\u08FF\uFB50-\uFDFF\uFE70-\uFEFF\u0900-\u097F\u0E00-\u0E7F\u3040-\u30FF\u4E00-\u9FFF\uAC00-\uD7AF]/;

export const isLatinName = (name: string) => !OTHER_SCRIPT.test(name);

/**
 * Indexes titles by `titleLookupKey`. Titles that share one are all kept: the one that suits the viewer's
 * language best comes first, then the one with the most versions.
 */
export class TitleIndex<Title extends CatalogueTitle> {
  readonly #byKey = new Positions();
  readonly #byMainKey = new Positions();

  private constructor(
    readonly titles: readonly Title[],
    private readonly rankOf: RankOf<Title>,
  ) {}

  /** Keys of long lists are computed in a worker. Returns null as soon as `isWanted` returns false. */
  static async build<Title extends CatalogueTitle>(
    titles: readonly Title[],
    rankOf: RankOf<Title>,
    work: Pick<ProviderWork, 'run'>,
    isWanted: () => boolean,
  ) {
    const index = new TitleIndex(titles, rankOf);
    const slices = new TimeSlices();
    for (let from = 0; from < titles.length; from += TITLES_PER_JOB) {
      const names = titles.slice(from, from + TITLES_PER_JOB).map(nameOfTitle);
      const isShort = titles.length <= MOST_TITLES_IN_PLACE;
      const keyed = isShort ? indexKeysOf(names) : await work.run('keyTitles', names);
      if (!isWanted()) return null;
      await slices.forEach(keyed.keys, (key, at) => {
        index.#add(from + at, key, keyed.mainKeys[at]!);
        const wholeKey = keyed.wholeKeys[at]!;
        if (wholeKey !== '' && wholeKey !== key) index.#byKey.add(wholeKey, from + at);
      });
    }
    return index;
  }

  withTitleKey(key: string) {
    return this.#bestFirst(this.#byKey.get(key));
  }

  /** Takes the key of what stands in front of a subtitle. */
  withMainTitleKey(key: string) {
    return this.#bestFirst(this.#byMainKey.get(key));
  }

  /** Every title that shares a key with another one. */
  namesakes() {
    const positions = new Set<number>();
    for (const held of this.#byKey.shared()) for (const position of held) positions.add(position);
    return [...positions].map((position) => this.titles[position]!);
  }

  #add(position: number, key: string, mainKey: string) {
    if (key !== '') this.#byKey.add(key, position);
    if (mainKey !== '') this.#byMainKey.add(mainKey, position);
  }

  #bestFirst(positions: readonly number[]): Title[] {
    return bestTitlesFirst(
      positions.map((position) => this.titles[position]!),
      this.rankOf,
    );
  }
}

/** How well a title suits the viewer's language. The lowest rank is best. */
type RankOf<Title> = (title: Title) => number;

/** Sorts the titles in place. */
export const bestTitlesFirst = <Title extends CatalogueTitle>(titles: Title[], rankOf: RankOf<Title>) =>
  titles.sort((a, b) => rankOf(a) - rankOf(b) || b.versions.length - a.versions.length);
