import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Category } from '#provider/catalogue/records.ts';
import type { ProviderWork } from '#provider/provider_work.ts';
import { languageRank, type NameLanguages, UNKNOWN_LANGUAGE, versionLanguages } from '#text/language_rank.ts';
import { divideTitles, MOST_WITH_ONE_ID } from '#text/same_title.ts';
import { languagesToSearch } from '#text/translated_titles.ts';
import {
  type CategoryLanguages,
  languagesOfCategories,
  listedVersionsOf,
} from '../matching/listed_versions.ts';
import type { TitleLookups } from '../matching/title_match.ts';
import { bestTitlesFirst, type CatalogueTitle, TitleIndex } from './title_index.ts';

/** So many names tell the languages of a playlist. */
const SAMPLE_SIZE = 300;
const NO_TITLES: readonly never[] = [];
/** Up to so many titles are not worth a worker: their languages are read when somebody asks. */
const MOST_READ_IN_PLACE = 1000;
const TITLES_PER_JOB = 4000;

interface TitleList<Title> {
  readonly items: readonly Title[];
  readonly categories: readonly Category[];
  readonly isDisposed: boolean;
  itemById(id: number): Title | null;
  /** Also finds the titles whose id the list does not name. */
  withTmdbId(tmdbId: number): readonly Title[];
  sureTmdbIdOf(title: Title): number | null;
}

interface IndexedTitlesParts<Title> {
  readonly list: TitleList<Title>;
  readonly work: Pick<ProviderWork, 'run'>;
  readonly uiLanguage: () => string;
  /** Called when a new index is ready. */
  readonly onIndexed: () => void;
}

/** Finds the titles of a list by name, and knows the languages of their names. */
export class IndexedTitles<Title extends CatalogueTitle> {
  #index: TitleIndex<Title> | null = null;
  #indexing: { done: Promise<void> } | null = null;
  #ranks: {
    uiLanguage: string;
    ofTitle: WeakMap<CatalogueTitle, number>;
    ofNames: Map<readonly NameLanguages[], number>;
  } | null = null;
  /** What the names of a title's versions say. Reading them takes a hundred times as long as ranking them. */
  readonly #read = new WeakMap<CatalogueTitle, readonly NameLanguages[]>();
  #readings = 0;
  /** These two are computed when they are needed, and dropped when the list or its categories change. */
  #categoryLanguages: CategoryLanguages | null = null;
  #languages: readonly string[] | null = null;
  /** By TMDB id. Rows ask again and again, and dividing many entries takes a millisecond. */
  readonly #areOne = new Map<number, { readonly count: number; readonly isOne: boolean }>();

  constructor(private readonly parts: IndexedTitlesParts<Title>) {}

  /** They also find hidden titles. By title key nothing new is found until `done` has resolved. */
  readonly lookups: TitleLookups<Title> = {
    byTmdbId: (tmdbId) => {
      const titles = this.parts.list.withTmdbId(tmdbId);
      return titles.length > MOST_WITH_ONE_ID ? NO_TITLES : bestTitlesFirst([...titles], this.rankOf);
    },
    isOneTitle: (tmdbId) => {
      const titles = this.parts.list.withTmdbId(tmdbId);
      const known = this.#areOne.get(tmdbId);
      // Only an id that is found for another entry changes them while the list is the same.
      if (known?.count === titles.length) return known.isOne;
      const isOne = divideTitles(titles).length < 2;
      if (titles.length > 1) this.#areOne.set(tmdbId, { count: titles.length, isOne });
      return isOne;
    },
    sureTmdbIdOf: (title) => this.parts.list.sureTmdbIdOf(title),
    byTitleKey: (key) => {
      const index = this.#index;
      return index ? this.#listedOf(index, index.withTitleKey(key)) : NO_TITLES;
    },
    byMainTitleKey: (key) => {
      const index = this.#index;
      return index ? this.#listedOf(index, index.withMainTitleKey(key)) : NO_TITLES;
    },
    languagesOf: (title) => this.versionsOf(title).flatMap((version) => versionLanguages(version)),
  };

  /** False as long as the index does not cover the current list. */
  get isDone() {
    return this.#indexing === null;
  }

  /** Resolves when the index covers the current list, which takes a few seconds for a long one. */
  async done() {
    await this.#indexing?.done;
  }

  /** What the provider says of each version of a title. */
  readonly versionsOf = (title: Title) => {
    this.#categoryLanguages ??= languagesOfCategories(this.parts.list.categories);
    return listedVersionsOf(title, this.#categoryLanguages);
  };

  /**
   * The lowest rank suits the viewer's language best. Only titles that share a name or an id are ranked,
   * which are few.
   */
  readonly rankOf = (title: Title) => {
    const uiLanguage = this.parts.uiLanguage();
    if (this.#ranks?.uiLanguage !== uiLanguage)
      this.#ranks = { uiLanguage, ofTitle: new WeakMap(), ofNames: new Map() };
    const { ofTitle, ofNames } = this.#ranks;
    const read = this.#read.get(title);
    const known = read ? ofNames.get(read) : ofTitle.get(title);
    if (known !== undefined) return known;
    const ranks = this.versionsOf(title).map((each, at) => languageRank(each, uiLanguage, read?.[at]));
    const rank = Math.min(...ranks);
    if (!read) ofTitle.set(title, rank);
    // Where a name says no language, the title's category does.
    else if (read.every(({ languages }) => languages.length > 0)) ofNames.set(read, rank);
    return rank;
  };

  /** The same for whole lists. While `readLanguages` runs, it takes those of unread names for unknown. */
  readonly quickRankOf = (title: Title) =>
    this.#readings > 0 && !this.#read.has(title) ? UNKNOWN_LANGUAGE : this.rankOf(title);

  get isReadingLanguages() {
    return this.#readings > 0;
  }

  /** Reads the languages of many titles in a worker. Resolves to false when it had nothing to do. */
  async readLanguages(titles: readonly Title[]) {
    const unread = titles.filter((title) => !this.#read.has(title));
    if (unread.length <= MOST_READ_IN_PLACE) return false;
    this.#readings++;
    try {
      for (let from = 0; from < unread.length; from += TITLES_PER_JOB) {
        const part = unread.slice(from, from + TITLES_PER_JOB);
        const names = part.map((title) => this.versionsOf(title).map(({ name }) => name));
        const { facts, at } = await this.parts.work.run('readTitleLanguages', names.flat());
        /** Most names say the same as others, and so share what has been read. */
        const shared = new Map<string, readonly NameLanguages[]>();
        let next = 0;
        for (const [i, title] of part.entries()) {
          const places = at.slice(next, next + names[i]!.length);
          next += places.length;
          const key = places.join();
          const read = shared.get(key) ?? places.map((place) => facts[place]!);
          shared.set(key, read);
          this.#read.set(title, read);
        }
      }
    } finally {
      this.#readings--;
    }
    return true;
  }

  /** Every title that shares a name with another one. */
  namesakes() {
    return this.#index?.namesakes() ?? NO_TITLES;
  }

  /** What the list has of a former one's titles. The provider can have given their ids to others. */
  readonly stillListed = (titles: readonly Title[]): readonly Title[] =>
    titles.flatMap((title) => {
      const listed = this.parts.list.itemById(title.id);
      return listed?.name === title.name && listed.tmdbId === title.tmdbId ? [listed] : [];
    });

  /**
   * The languages besides the viewer's in which the playlist names titles without TMDB ids. Film data in
   * these languages helps to find such titles.
   */
  get otherLanguages() {
    const own = this.parts.uiLanguage();
    this.#languages ??= this.#readLanguages();
    return this.#languages.filter((language) => language !== own);
  }

  /**
   * Indexes the list again. The previous one's index is used until then: it still finds the items that both
   * lists share.
   */
  onItemsChanged() {
    const { list, work, onIndexed } = this.parts;
    const { items } = list;
    this.#languages = null;
    this.#areOne.clear();
    if (items.length === 0) {
      this.#index = null;
      this.#indexing = null;
      return;
    }
    const isWanted = () => this.#indexing === indexing && !list.isDisposed;
    const indexing = { done: Promise.resolve() };
    this.#indexing = indexing;
    indexing.done = TitleIndex.build(items, this.rankOf, work, isWanted)
      .then((index) => {
        if (!index || !isWanted()) return this.done();
        this.#indexing = null;
        this.#index = index;
        onIndexed();
      })
      .catch(ignoreExpectedFailure);
  }

  onCategoriesChanged() {
    this.#categoryLanguages = null;
    this.#languages = null;
    this.#ranks = null;
  }

  #readLanguages() {
    const { items } = this.parts.list;
    const step = Math.ceil(items.length / SAMPLE_SIZE);
    const sample = items.filter((_, at) => at % step === 0);
    const counts = new Map<string, number>();
    for (const title of sample)
      if (!title.tmdbId)
        for (const language of new Set(this.lookups.languagesOf(title)))
          counts.set(language, (counts.get(language) ?? 0) + 1);
    return languagesToSearch(counts, sample.length);
  }

  #listedOf(index: TitleIndex<Title>, titles: readonly Title[]) {
    return index.titles === this.parts.list.items ? titles : this.stillListed(titles);
  }
}
