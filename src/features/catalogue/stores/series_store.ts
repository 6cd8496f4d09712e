import type { Series } from '#provider/catalogue/records.ts';
import type { SeriesDetail } from '#provider/catalogue/series_detail.ts';
import type { IdentifiedDetail } from '../details/identified_detail.ts';
import { mergeSeriesDetail } from '../details/merge_details.ts';
import { hasEpisodes, type SeriesDetailSources } from '../details/series_detail_sources.ts';
import { type DetailOptions, withTmdbCast } from '../details/tmdb_cast.ts';
import type { PageRequest } from '../services/category_pager.ts';
import { ROW_LENGTH, type TitleParts, TitleStore } from './title_store.ts';

/** Portals can return page after page without any new series. */
const MOST_EMPTY_PAGES = 4;

export interface SeriesParts extends TitleParts<'series'> {
  detailSources: SeriesDetailSources;
}

/** The series of the active playlist. */
export class SeriesStore extends TitleStore<'series'> {
  readonly #parts: SeriesParts;
  #emptyPages = new Map<string, number>();

  constructor(parts: SeriesParts) {
    super('series', 'SeriesStore', parts);
    this.#parts = parts;
  }

  override async loadCategoryPage(categoryId: string, request?: PageRequest) {
    const received = await super.loadCategoryPage(categoryId, request);
    if (received === null) return received;
    const key = `${request?.order} ${categoryId}`;
    const emptyPages = received > 0 ? 0 : (this.#emptyPages.get(key) ?? 0) + 1;
    this.#emptyPages.set(key, emptyPages);
    if (emptyPages >= MOST_EMPTY_PAGES) {
      this.#emptyPages.delete(key);
      this.markCategoryExhausted(categoryId, request?.order);
    }
    return received;
  }

  override async *details(
    heldId: number,
    { withTmdb = false, tmdbId: knownId, series }: DetailOptions = {},
  ): AsyncGenerator<IdentifiedDetail<SeriesDetail>, void> {
    const { detailSources, tmdb } = this.#parts;
    const ticket = this.takeTicket();
    const isWanted = () => !this.isStale(ticket);
    const seriesId = series ? await this.presentId(heldId, series) : heldId;
    if (!seriesId || !isWanted()) return;
    const listed = this.byId(seriesId);
    const tmdbId = listed?.tmdbId ?? knownId ?? null;
    let latest: SeriesDetail | null = null;
    for await (latest of detailSources.details(seriesId, tmdbId, isWanted)) {
      if (!isWanted()) return;
      yield latest;
    }
    const movedTo = series && !hasEpisodes(latest) ? await this.findReplacement(seriesId, series) : null;
    if (movedTo !== null && isWanted())
      for await (latest of detailSources.details(movedTo, tmdbId, isWanted)) {
        if (!isWanted()) return;
        yield latest;
      }
    const withCast =
      withTmdb &&
      latest &&
      (await withTmdbCast(tmdb, 'series', latest, {
        listed,
        tmdbId: knownId,
        languages: listed && this.lookups.languagesOf(listed),
      }));
    if (!withCast || !isWanted()) return;
    yield withCast;
    if (withCast.isPartial) return;
    // By an id that the list lacks, the backend may know more.
    const described =
      withCast.tmdbId !== tmdbId && (await detailSources.backendDetail(seriesId, withCast.tmdbId));
    if (described && isWanted()) yield mergeSeriesDetail(withCast, described);
  }

  /** Other series of the same category. */
  relatedItems(series: Series) {
    return this.keep(`related ${series.id}`, () => {
      const categoryId = this.categoryOf(series);
      if (!categoryId) return [];
      const others = this.tiles(categoryId).filter((other) => this.categoryOf(other) === categoryId);
      return this.distinct(others, ROW_LENGTH, [series]);
    });
  }

  /** The first of its categories that is shown. */
  categoryOf(series: Series) {
    return this.hiddenItems ? this.hiddenItems.categoryOf(series) : series.categoryId;
  }

  override idsOf({ id, versions }: Series) {
    return [id, ...versions.map((version) => version.id)];
  }

  override reset() {
    this.#emptyPages = new Map();
    super.reset();
  }
}
