import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Category } from '#provider/catalogue/records.ts';
import type { ProviderWork } from '#provider/provider_work.ts';
import { languageRank, versionLanguages } from '#text/language_rank.ts';
import { languagesToSearch } from '#text/translated_titles.ts';
import {
  type CategoryLanguages,
  languagesOfCategories,
  listedVersionsOf,
} from '../matching/listed_versions.ts';
import { isTmdbId, type TitleLookups } from '../matching/title_match.ts';
import { bestTitlesFirst, type CatalogueTitle, isLatinName, nameOfTitle, TitleIndex } from './title_index.ts';

/** So many names tell the languages of a playlist. */
const SAMPLE_SIZE = 300;
const NO_TITLES: readonly never[] = [];

interface TitleList<Title> {
  readonly items: readonly Title[];
  readonly categories: readonly Category[];
  readonly isDisposed: boolean;
  itemById(id: number): Title | null;
}

interface IndexedTitlesParts<Title> {
  readonly list: TitleList<Title>;
  readonly work: Pick<ProviderWork, 'run'>;
  readonly uiLanguage: () => string;
  /** Called when a new index is ready. */
  readonly onIndexed: () => void;
}

/** Finds the titles of a list by TMDB id and by name, and knows the languages of their names. */
export class IndexedTitles<Title extends CatalogueTitle> {
  #index: TitleIndex<Title> | null = null;
  #indexing: { done: Promise<void> } | null = null;
  #ranks: { uiLanguage: string; ofTitle: WeakMap<CatalogueTitle, number> } | null = null;
  /** These three are computed when they are needed, and dropped when the list or its categories change. */
  #categoryLanguages: CategoryLanguages | null = null;
  #languages: readonly string[] | null = null;
  #tmdbIds: Float64Array | null = null;

  constructor(private readonly parts: IndexedTitlesParts<Title>) {}

  /** They also find hidden titles. By title key nothing new is found until `done` has resolved. */
  readonly lookups: TitleLookups<Title> = {
    byTmdbId: (tmdbId) => {
      const index = this.#index;
      return index ? this.#stillListed(index, index.withTmdbId(tmdbId)) : this.#scanForTmdbId(tmdbId);
    },
    byTitleKey: (key) => {
      const index = this.#index;
      return index ? this.#stillListed(index, index.withTitleKey(key)) : NO_TITLES;
    },
    byMainTitleKey: (key) => {
      const index = this.#index;
      return index ? this.#stillListed(index, index.withMainTitleKey(key)) : NO_TITLES;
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

  /** False for titles aimed at a market with a non-Latin script. */
  isLatin(title: Title) {
    // The previous list's index does not cover new titles.
    const index = this.#indexing ? null : this.#index;
    return index ? !index.isForeign(title.id) : isLatinName(nameOfTitle(title));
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
    if (this.#ranks?.uiLanguage !== uiLanguage) this.#ranks = { uiLanguage, ofTitle: new WeakMap() };
    const { ofTitle } = this.#ranks;
    const rank =
      ofTitle.get(title) ?? Math.min(...this.versionsOf(title).map((each) => languageRank(each, uiLanguage)));
    ofTitle.set(title, rank);
    return rank;
  };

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
    this.#tmdbIds = null;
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
      if (!isTmdbId(title.tmdbId))
        for (const language of new Set(this.lookups.languagesOf(title)))
          counts.set(language, (counts.get(language) ?? 0) + 1);
    return languagesToSearch(counts, sample.length);
  }

  /** The previous list's index must not return a title whose id the provider has given to another one. */
  #stillListed(index: TitleIndex<Title>, titles: readonly Title[]) {
    const { list } = this.parts;
    if (index.titles === list.items) return titles;
    return titles.flatMap((title) => {
      const listed = list.itemById(title.id);
      return listed?.name === title.name && listed.tmdbId === title.tmdbId ? [listed] : [];
    });
  }

  /**
   * Covers the first seconds, until the index is built. A page that opens then keeps the title that it is
   * given.
   */
  #scanForTmdbId(tmdbId: number) {
    if (!isTmdbId(tmdbId)) return NO_TITLES;
    const { items } = this.parts.list;
    // Every card of a screen searches, and a typed array is much faster to scan than the objects.
    this.#tmdbIds ??= Float64Array.from(items, (item) => item.tmdbId ?? 0);
    const ids = this.#tmdbIds;
    const found: Title[] = [];
    for (let at = ids.indexOf(tmdbId); at >= 0; at = ids.indexOf(tmdbId, at + 1)) found.push(items[at]!);
    return bestTitlesFirst(found, this.rankOf);
  }
}
