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
import { episodeNumberOf, type WatchProgressItem } from '#features/library';
import type { EpisodeItem, SeriesDetail } from '#sources/catalogue/series_detail.ts';
import { type MatchCandidate, pickBestTitleMatch } from '#text/best_title_match.ts';
import { detailDurationSeconds, durationsAgree } from '#text/durations.ts';
import { expandMovieVariants, pickBestMovieVariant } from '#text/film_variants.ts';
import { titleLookupKey } from '#text/title_keys.ts';
import { episodeByNumber } from '../rules/episode_lists.ts';

const INFO_MS = 8000;
const QUICK_CHECK_MS = 4000;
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
    const verdict = this.#verdict(films, films.movieById(stored), entry);
    if (verdict === 'stands') return stored;
    const own = verdict === 'unsure' ? await this.#compareFilm(stored, entry) : 'otherTitle';
    if (own === 'same') return stored;
    const found = (await this.#relocate(films, expandMovieVariants, entry))?.streamId;
    if (found !== undefined && found !== stored) {
      const info = await this.#compareFilm(found, entry);
      if (info === 'same' || info === 'sameLength' || (info !== 'otherLength' && films.isLoaded))
        return found;
    }
    // Many films are about as long as each other, so the length alone counts last.
    return own === 'sameLength' || own === 'unknown' ? stored : null;
  }

  async resolveEpisodeTarget(entry: WatchProgressItem): Promise<EpisodeMatch | null> {
    const { series } = this;
    const storedId = entry.seriesId;
    if (storedId === undefined) return null;
    if (!series.isLoaded)
      await refreshIfRenumbered(entry, series.seriesDetailStream(storedId), () =>
        series.loadSeries({ force: true }),
      );
    const verdict = this.#verdict(series, series.seriesById(storedId), entry);
    if (verdict === 'stands') return { seriesId: storedId };
    const wanted = {
      episodeId: entry.streamId,
      season: entry.seasonNumber ?? null,
      episodeNumber: entry.episodeNumber ?? null,
    };
    const hasLength = (episode: EpisodeItem) =>
      durationsAgree(entry.durationMs, detailDurationSeconds(episode));

    const own = verdict === 'unsure' ? await this.#quickSeriesInfo(storedId) : null;
    const isSame = own !== null && isEntryTitle(own, entry);
    const listed = isSame && findEpisode(own, wanted);
    if (listed) return { seriesId: storedId, confirmed: { episode: listed, detail: own } };

    const found = (await this.#relocate(series, seriesSourceEntries, entry))?.seriesId;
    if (found !== undefined && found !== storedId) {
      const detail = await this.#quickSeriesInfo(found);
      const episode =
        detail && (series.isLoaded || isEntryTitle(detail, entry)) && findEpisode(detail, wanted);
      if (episode && hasLength(episode) !== false) return { seriesId: found, confirmed: { episode, detail } };
    }
    if (!own || isSame) return verdict === 'wrong' ? null : { seriesId: storedId };
    if (tmdbIdsConflict(entry.tmdbId, own.tmdbId)) return null;

    // A renamed series is recognised by the episode's id, or by an episode of the same number and length.
    const number = episodeNumberOf(entry);
    const twin = number && episodeByNumber(own, number);
    const episode = findEpisode(own, wanted, { strict: true }) ?? (twin && hasLength(twin) ? twin : null);
    return episode && { seriesId: storedId, confirmed: { episode, detail: own } };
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
    if (isEntryTitle(info, entry)) return 'same';
    return agree && !tmdbIdsConflict(info.tmdbId, entry.tmdbId) ? 'sameLength' : 'otherTitle';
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
