import { ChangeNotifier } from '#core/change_notifier.ts';
import { type CatalogueServices, type CatalogueTitle, type Titles, titlesOf } from '#features/catalogue';
import type { KnownName, ShownTitles } from '#features/metadata';
import type { Film, LiveChannel, Series } from '#provider/catalogue/records.ts';
import { isSearchable, readQuery, type SearchQuery } from '#text/search_text.ts';
import {
  channelHit,
  type FoundEntry,
  type LocalSearchResults,
  NO_RESULTS,
  rankTitles,
  titleHit,
} from '../services/search_hits.ts';
import type { SearchWork } from '../services/search_work.ts';
import { LabelIndex } from './label_index.ts';

const HITS_PER_KIND = 30;
const SIMILAR_PER_KIND = 10;

/** Finds the playlist's films, series and channels by name. It notifies whenever a query may give other hits. */
export class SearchIndex extends ChangeNotifier {
  readonly #films: LabelIndex<Film>;
  readonly #series: LabelIndex<Series>;
  readonly #channels: LabelIndex<LiveChannel>;
  readonly #otherNames: LabelIndex<KnownName>;

  constructor(
    private readonly catalogue: Pick<CatalogueServices, 'films' | 'series' | 'liveTv'>,
    private readonly work: SearchWork,
    private readonly shownTitles: Pick<ShownTitles, 'names'>,
  ) {
    super();
    const notify = () => this.notifyListeners();
    this.#films = new LabelIndex(work, notify);
    this.#series = new LabelIndex(work, notify);
    this.#channels = new LabelIndex(work, notify);
    this.#otherNames = new LabelIndex(work, notify);
  }

  /** True while a list that the device holds cannot be searched yet. */
  get isPending() {
    return this.#films.isPending || this.#series.isPending || this.#channels.isPending;
  }

  /** Catches up with the catalogue. It costs nothing while the lists are the same. */
  async warmSearchIndex() {
    const { films, series, liveTv } = this.catalogue;
    await Promise.all([
      this.#films.update(films.searchPool.length > 0 ? films.searchPool : films.items),
      this.#series.update(series.searchPool.length > 0 ? series.searchPool : series.items),
      this.#channels.update(liveTv.visibleChannels()),
    ]);
  }

  /** Takes in the names that other screens have shown by now. Call it when a search begins. */
  warmOtherNames() {
    return this.#otherNames.update(this.shownTitles.names());
  }

  /** `others` are titles that film data has found by the same text. */
  searchLocalCatalogue(query: string, others: readonly FoundEntry[] = []): LocalSearchResults {
    const wanted = readQuery(query);
    if (!isSearchable(wanted.phrase)) return NO_RESULTS;
    const entries = [
      ...this.#films.rankLabelMatches(wanted, HITS_PER_KIND, this.#tileOf),
      ...this.#series.rankLabelMatches(wanted, HITS_PER_KIND, this.#tileOf),
    ];
    const found = [
      ...entries.map((entry) => ({ entry, names: [] })),
      ...this.#findByOtherName(wanted),
      ...others,
    ];
    return {
      ...rankTitles(found, wanted, (entry) => this.#tileOf(entry) ?? entry),
      channels: this.#channels.rankLabelMatches(wanted, HITS_PER_KIND).map(channelHit),
    };
  }

  /** For a query that finds nothing, which may have a typing mistake. */
  findSimilarNames(query: string): LocalSearchResults {
    const wanted = readQuery(query);
    if (!isSearchable(wanted.phrase)) return NO_RESULTS;
    const similarTo = (titles: LabelIndex<Film> | LabelIndex<Series>) =>
      titles
        .rankSimilarLabels(wanted, SIMILAR_PER_KIND, this.#tileOf)
        .map((entry) => titleHit(this.#tileOf(entry)!));
    return {
      movies: similarTo(this.#films),
      series: similarTo(this.#series),
      channels: this.#channels.rankSimilarLabels(wanted, SIMILAR_PER_KIND).map(channelHit),
    };
  }

  /** The entry that other screens show of the same title. Null if it is hidden. */
  readonly #tileOf = (entry: CatalogueTitle) => {
    const titles: Titles = titlesOf(this.catalogue, entry.kind);
    if (!titles.isVisible(entry)) return null;
    const tile = titles.tileOf(entry);
    // Film data may have found the TMDB id that the list lacks.
    return tile.id === entry.id ? entry : tile;
  };

  /** Titles that other screens call so, whatever the list calls them. */
  #findByOtherName(query: SearchQuery): FoundEntry[] {
    const { films, series } = this.catalogue;
    const listed = ({ kind, tmdbId }: KnownName) =>
      kind === 'series'
        ? series.lookups.byTmdbId(tmdbId).find(series.isVisible)
        : films.lookups.byTmdbId(tmdbId).find(films.isVisible);
    return this.#otherNames
      .rankLabelMatches(query, HITS_PER_KIND, (title) => listed(title) ?? null)
      .map((title) => ({ entry: listed(title)!, names: [title.name] }));
  }

  reset() {
    for (const index of [this.#films, this.#series, this.#channels, this.#otherNames]) void index.update([]);
  }

  override dispose() {
    this.reset();
    this.work.dispose();
    super.dispose();
  }
}
