/*
 * Serves film details in stages and schedules one reload after a failed load of an empty list. A
 * request for details starts in `details`, which passes on what `#detailsOf` yields and may add a
 * provider description at the end. Each stage repeats or extends the one before, so a consumer can
 * replace what it shows. Tickets taken at the start are checked after waits, so that results for
 * an outdated state are dropped.
 */
import type { FilmDetail } from '#provider/catalogue/film_detail.ts';
import { categoryIdsOf } from '#provider/catalogue/item_categories.ts';
import type { Film } from '#provider/catalogue/records.ts';
import type { FilmDetailSources } from '../details/film_detail_sources.ts';
import { type IdentifiedDetail, isSameFilm } from '../details/identified_detail.ts';
import { mergeFilmDetail } from '../details/merge_details.ts';
import { type DetailOptions, withTmdbCast } from '../details/tmdb_cast.ts';
import type { LoadTicket } from './load_ticket.ts';
import { ROW_LENGTH, type TitleParts, TitleStore } from './title_store.ts';

const RETRY_MS = 8000;

export interface FilmParts extends TitleParts<'movie'> {
  detailSources: FilmDetailSources;
}

/** The films of the active playlist. */
export class FilmStore extends TitleStore<'movie'> {
  readonly #parts: FilmParts;
  /**
   * Stays set after the timer has fired, which is what limits the retries to one until the items
   * change.
   */
  #retry: ReturnType<typeof setTimeout> | undefined;

  constructor(parts: FilmParts) {
    super('movie', 'FilmStore', parts);
    this.#parts = parts;
  }

  /**
   * Yields increasingly complete details of a film: first from the playlist's own source, then merged with
   * the backend's. Ends silently when the playlist, profile or user changes.
   */
  override async *details(
    streamId: number,
    options: DetailOptions = {},
  ): AsyncGenerator<IdentifiedDetail<FilmDetail>, void> {
    // A generator's body runs at the first `next()`, so the ticket dates from then and not from
    // the call.
    const ticket = this.takeTicket();
    let latest: FilmDetail | undefined;
    for await (latest of this.#detailsOf(streamId, options)) yield latest;
    const listed = this.byId(streamId);
    if (!options.withTmdb || !latest || latest.plot || !listed || this.isStale(ticket)) return;
    const description = await this.#parts.detailSources.providerDescription(streamId, listed);
    if (description && !this.isStale(ticket)) yield mergeFilmDetail({ ...latest, ...description }, latest);
  }

  async *#detailsOf(
    streamId: number,
    { withTmdb = false, tmdbId: knownId }: DetailOptions,
  ): AsyncGenerator<IdentifiedDetail<FilmDetail>, void> {
    const { detailSources: sources, tmdb } = this.#parts;
    const ticket = this.takeTicket();
    const ended = new AbortController();
    const tmdbId = this.byId(streamId)?.tmdbId ?? knownId ?? null;
    // Started before the provider is awaited, so that both requests run side by side.
    const fromBackend = sources.backendFilmDetail(streamId, tmdbId, ended.signal);
    try {
      const local = await sources.providerFilmDetail(streamId, this.byId(streamId));
      if (this.isStale(ticket)) return;
      if (local) yield local;
      // Looked up again, since the list can have changed during the wait.
      const listed = this.byId(streamId);
      const foundId = listed?.tmdbId ? null : knownId;
      const answer = await fromBackend;
      if (this.isStale(ticket)) return;
      // An answer about another film is dropped, and `knownId` is then withheld from the cast
      // search too.
      const isWrong = local && answer && !isSameFilm(local, answer, foundId);
      const fresh = isWrong ? null : answer;
      const known = local && fresh ? mergeFilmDetail(local, fresh) : (local ?? fresh);
      // Only `undefined` marks the detail as partial. After `null` it stays the same object as
      // `local`, so the next line does not yield it twice.
      const merged = known && answer === undefined ? { ...known, isPartial: true } : known;
      if (merged && merged !== local) yield merged;
      const languages = listed && this.lookups.languagesOf(listed);
      const title = { listed, tmdbId: isWrong ? null : knownId, languages };
      const withCast = withTmdb && merged && (await withTmdbCast(tmdb, 'movie', merged, title));
      if (!withCast || this.isStale(ticket)) return;
      yield withCast;
      if (withCast.isPartial) return;
      // By an id that the list lacks, the backend may know more.
      const described =
        withCast.tmdbId !== tmdbId &&
        (await sources.backendFilmDetail(streamId, withCast.tmdbId, ended.signal));
      if (described && !this.isStale(ticket)) yield mergeFilmDetail(withCast, described);
    } finally {
      // Also runs when the consumer leaves its loop early, and so ends backend requests that are
      // still open.
      ended.abort();
    }
  }

  /** Other films of the same categories. */
  relatedItems(film: Film) {
    return this.keep(`related ${film.id}`, () =>
      this.distinct(this.tiles(categoryIdsOf(film).join()), ROW_LENGTH, [film]),
    );
  }

  override idsOf({ id, versions }: Film) {
    // Id 5 with versions 8 and 9 gives [5, 8, 9]. A lone version adds nothing.
    return versions.length < 2 ? [id] : [id, ...versions.map((version) => version.id)];
  }

  /**
   * Retries once, because many servers are only busy for a moment. Another retry is allowed after films have
   * arrived.
   */
  protected override onLoadFailed(ticket: LoadTicket) {
    if (this.items.length > 0 || this.#retry !== undefined) return;
    this.#retry = setTimeout(() => {
      // Films may have arrived or the ticket gone stale during the eight seconds, so both are
      // checked again.
      if (!this.isStale(ticket) && this.items.length === 0) void this.loadItems({ mode: 'forceFresh' });
    }, RETRY_MS);
  }

  protected override onItemsChanged() {
    clearTimeout(this.#retry);
    this.#retry = undefined;
    super.onItemsChanged();
  }

  override dispose() {
    // Otherwise a waiting timer would outlive the store.
    clearTimeout(this.#retry);
    super.dispose();
  }
}
