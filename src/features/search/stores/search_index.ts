import { ChangeNotifier } from '#core/change_notifier.ts';
import type { CatalogueServices } from '#features/catalogue';
import type { Film, LiveChannel, Series } from '#provider/catalogue/records.ts';
import {
  channelHit,
  type LocalSearchResults,
  movieHit,
  NO_RESULTS,
  seriesHit,
} from '../services/search_hits.ts';
import { isSearchable, readQuery } from '../services/search_text.ts';
import type { SearchWork } from '../services/search_work.ts';
import { LabelIndex } from './label_index.ts';

const HITS_PER_KIND = 30;
const SIMILAR_PER_KIND = 10;

/** Finds the playlist's films, series and channels by name. It notifies whenever a query may give other hits. */
export class SearchIndex extends ChangeNotifier {
  readonly #movies: LabelIndex<Film>;
  readonly #series: LabelIndex<Series>;
  readonly #channels: LabelIndex<LiveChannel>;

  constructor(
    private readonly catalogue: Pick<CatalogueServices, 'films' | 'series' | 'liveTv'>,
    private readonly work: SearchWork,
  ) {
    super();
    const notify = () => this.notifyListeners();
    this.#movies = new LabelIndex(work, notify);
    this.#series = new LabelIndex(work, notify);
    this.#channels = new LabelIndex(work, notify);
  }

  /** True while a list that the device holds cannot be searched yet. */
  get isPending() {
    return this.#movies.isPending || this.#series.isPending || this.#channels.isPending;
  }

  /** Catches up with the catalogue. It costs nothing while the lists are the same. */
  async warmSearchIndex() {
    const { films, series, liveTv } = this.catalogue;
    await Promise.all([
      this.#movies.update(films.searchPool.length > 0 ? films.searchPool : films.items),
      this.#series.update(series.searchPool.length > 0 ? series.searchPool : series.items),
      this.#channels.update(liveTv.visibleChannels()),
    ]);
  }

  searchLocalCatalogue(query: string) {
    return this.#search(query, 'rankLabelMatches', HITS_PER_KIND);
  }

  /** For a query that finds nothing, which may have a typing mistake. */
  findSimilarNames(query: string) {
    return this.#search(query, 'rankSimilarLabels', SIMILAR_PER_KIND);
  }

  #search(
    query: string,
    rank: 'rankLabelMatches' | 'rankSimilarLabels',
    hitsPerKind: number,
  ): LocalSearchResults {
    const wanted = readQuery(query);
    if (!isSearchable(wanted.phrase)) return NO_RESULTS;
    const { films, series } = this.catalogue;
    return {
      movies: this.#movies[rank](wanted, hitsPerKind, films.isVisible).map(movieHit),
      series: this.#series[rank](wanted, hitsPerKind, series.isVisible).map(seriesHit),
      channels: this.#channels[rank](wanted, hitsPerKind).map(channelHit),
    };
  }

  reset() {
    for (const index of [this.#movies, this.#series, this.#channels]) void index.update([]);
  }

  override dispose() {
    this.reset();
    this.work.dispose();
    super.dispose();
  }
}
