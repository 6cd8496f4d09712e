import { waitAtMost } from '#core/wait_at_most.ts';
import {
  type CatalogueTitle,
  entryMatchesTitle,
  findEpisode,
  hasEpisodes,
  isSameTitle,
  isTmdbId,
  nameOfTitle,
  type SeriesProvider,
  seriesSourceEntries,
  type TitleLookups,
  tmdbIdsConflict,
  type VodProvider,
} from '#features/catalogue';
import type { WatchProgressItem } from '#features/library';
import type { EpisodeItem, SeriesDetail } from '#sources/catalogue/series_detail.ts';
import { type MatchCandidate, pickBestTitleMatch } from '#text/best_title_match.ts';
import { detailDurationSeconds, durationsAgree } from '#text/durations.ts';
import { expandMovieVariants, pickBestMovieVariant } from '#text/film_variants.ts';
import { titleLookupKey } from '#text/title_keys.ts';
import { episodeByNumber, episodeNumberOf } from '../rules/title_progress.ts';

const INFO_MS = 8000;
const QUICK_CHECK_MS = 900;
const REFRESH_MS = 20_000;

export interface EpisodeMatch {
  readonly seriesId: number;
  /** Set when the episode was confirmed by the series' episode list. */
  readonly confirmed?: { readonly episode: EpisodeItem; readonly detail: SeriesDetail };
}

/**
 * Checks the ids of a progress entry against the playlist, and looks for the title again when they have gone to
 * another one. It returns null only on evidence that the title is gone; in doubt the stored ids are tried.
 */
export class WatchTargetResolver {
  constructor(
    private readonly films: VodProvider,
    private readonly series: SeriesProvider,
    private readonly uiLanguage: string,
  ) {}

  /** Returns the stream id to play. */
  async resolveMovieTarget(entry: WatchProgressItem) {
    const { films } = this;
    const stored = entry.streamId;
    if (!films.isLoaded)
      await refreshIfRenumbered(entry, films.movieInfoStream(stored), () =>
        films.loadMovies({ force: true }),
      );
    let verdict = this.#verdict(films, films.movieById(stored), entry);
    if (verdict === 'stands') return stored;
    if (verdict === 'unsure') {
      const info = await this.#compareFilm(stored, entry);
      if (info === 'same') return stored;
      if (info !== 'unknown') verdict = 'wrong';
    }
    const found = (await this.#relocate(films, expandMovieVariants, entry))?.streamId;
    if (found !== undefined && found !== stored) {
      const info = await this.#compareFilm(found, entry);
      if (info === 'same' || (info !== 'otherLength' && films.isLoaded)) return found;
    }
    return verdict === 'wrong' ? null : stored;
  }

  async resolveEpisodeTarget(entry: WatchProgressItem): Promise<EpisodeMatch | null> {
    const { series } = this;
    const storedId = entry.seriesId;
    if (storedId === undefined) return null;
    if (!series.isLoaded)
      await refreshIfRenumbered(entry, series.seriesDetailStream(storedId), () =>
        series.loadSeries({ force: true }),
      );
    let verdict = this.#verdict(series, series.seriesById(storedId), entry);
    if (verdict === 'stands') return { seriesId: storedId };
    const wanted = {
      episodeId: entry.streamId,
      season: entry.seasonNumber ?? null,
      episodeNumber: entry.episodeNumber ?? null,
    };
    const hasLength = (episode: EpisodeItem) =>
      durationsAgree(entry.durationMs, detailDurationSeconds(episode));

    const detail = verdict === 'unsure' ? await this.#quickSeriesInfo(storedId) : null;
    if (detail) {
      const isSame = isEntryTitle(detail, entry);
      const number = episodeNumberOf(entry);
      // A renamed series is recognised by an episode of the same number and length.
      const twin =
        number && !tmdbIdsConflict(entry.tmdbId, detail.tmdbId) ? episodeByNumber(detail, number) : null;
      const episode =
        findEpisode(detail, wanted, { strict: !isSame }) ?? (twin && hasLength(twin) ? twin : null);
      if (episode) return { seriesId: storedId, confirmed: { episode, detail } };
      if (!isSame) verdict = 'wrong';
    }
    const found = (await this.#relocate(series, seriesSourceEntries, entry))?.seriesId;
    if (found !== undefined && found !== storedId) {
      const detail = await this.#quickSeriesInfo(found);
      const episode =
        detail && (series.isLoaded || isEntryTitle(detail, entry)) && findEpisode(detail, wanted);
      if (episode && hasLength(episode) !== false) return { seriesId: found, confirmed: { episode, detail } };
    }
    return verdict === 'wrong' ? null : { seriesId: storedId };
  }

  /** What the catalogue alone says about the stored id. A stored copy of the list may be out of date. */
  #verdict(provider: VodProvider | SeriesProvider, current: CatalogueTitle | null, entry: WatchProgressItem) {
    if (current && entryMatchesTitle(current, entry.title, entry.tmdbId)) return 'stands';
    // A partial list proves nothing by lacking an id.
    if (!current && !provider.isComplete) return 'stands';
    const isContradicted = !current || tmdbIdsConflict(current.tmdbId, entry.tmdbId);
    return provider.isLoaded && isContradicted ? 'wrong' : 'unsure';
  }

  async #relocate<Title extends CatalogueTitle, Candidate extends MatchCandidate>(
    provider: { titlesIndexed(): Promise<void>; lookups: TitleLookups<Title> },
    expand: (titles: readonly Title[]) => Candidate[],
    { title, tmdbId }: WatchProgressItem,
  ) {
    await provider.titlesIndexed();
    const wanted = { title, tmdbId: tmdbId ?? null };
    const byId = isTmdbId(tmdbId) ? provider.lookups.byTmdbId(tmdbId) : [];
    if (byId.length === 0)
      return pickBestTitleMatch(
        expand(provider.lookups.byTitleKey(titleLookupKey(title))),
        wanted,
        this.uiLanguage,
      );
    const keys = new Set(byId.map((each) => titleLookupKey(nameOfTitle(each))));
    return pickBestMovieVariant(expand(byId), keys, wanted, this.uiLanguage);
  }

  async #compareFilm(streamId: number, entry: WatchProgressItem) {
    const info = await firstValue(this.films.movieInfoStream(streamId), () => true);
    if (!info) return 'unknown';
    const agree = durationsAgree(entry.durationMs, detailDurationSeconds(info));
    if (agree === false) return 'otherLength';
    // Many films are about as long as each other, so the length cannot overrule the TMDB ids.
    if (tmdbIdsConflict(info.tmdbId, entry.tmdbId)) return 'otherTitle';
    return agree || isEntryTitle(info, entry) ? 'same' : 'otherTitle';
  }

  #quickSeriesInfo(seriesId: number) {
    return firstValue(this.series.seriesDetailStream(seriesId), hasEpisodes);
  }
}

const isEntryTitle = (detail: Pick<SeriesDetail, 'name' | 'tmdbId'>, entry: WatchProgressItem) =>
  isSameTitle(detail.name ?? '', entry.title, detail.tmdbId, entry.tmdbId);

/**
 * The stored copy of a list is as old as the entry, so it cannot reveal a renumbering. The provider is asked briefly,
 * and if it names another title the resume waits for a fresh list.
 */
async function refreshIfRenumbered(
  entry: WatchProgressItem,
  details: AsyncIterable<Pick<SeriesDetail, 'name' | 'tmdbId'>>,
  refresh: () => Promise<void>,
) {
  const detail = await waitAtMost(
    QUICK_CHECK_MS,
    firstValue(details, () => true),
    null,
  );
  if (detail?.name && !isEntryTitle(detail, entry)) await waitAtMost(REFRESH_MS, refresh(), null);
}

/** Returns the first value that is good enough, else the last one; null after eight seconds. */
function firstValue<Value>(stream: AsyncIterable<Value>, isEnough: (value: Value) => boolean) {
  const read = async () => {
    let last: Value | null = null;
    for await (last of stream) if (isEnough(last)) break;
    return last;
  };
  return waitAtMost(INFO_MS, read(), null);
}
