import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { type CatalogueMatcher, entryOf, type FilmStore } from '#features/catalogue';
import type { ContentSpeedCandidate, ContentSpeedInfo } from '../records/content_speed.ts';
import type { ContentSpeedEntry, MonitoringService } from './monitoring_service.ts';

type Films = Pick<FilmStore, 'activePlaylistId' | 'items' | 'isLoading' | 'hasPages' | 'titlesIndexed'>;
type Matcher = Pick<CatalogueMatcher, 'find'>;

/** Looks the candidates up in the catalogue and returns the arrival time of each one that it has. */
function buildContentSpeedSubmission(candidates: readonly ContentSpeedCandidate[], matcher: Matcher) {
  const handled = new Set<number>();
  return candidates.flatMap(({ tmdbId, title, originalTitle, year }): ContentSpeedEntry[] => {
    if (handled.has(tmdbId)) return [];
    handled.add(tmdbId);
    // Nobody is shown these films, so the hidden ones count as well.
    const wanted = { kind: 'movie', tmdbId, title, originalTitle, year, isOwn: true } as const;
    const film = entryOf(matcher.find(wanted));
    const added = Number(film?.addedAt);
    return film && Number.isInteger(added) && added > 0 ? [{ tmdbId, name: film.name, added }] : [];
  });
}

/**
 * Gets a playlist's content speed by the cheapest way: the backend's stored analysis, else one made from this
 * device's catalogue, else one for which the backend reads the provider's list itself.
 */
export class ContentSpeedReporter {
  constructor(
    private readonly service: MonitoringService,
    private readonly films: Films,
    private readonly matcher: Matcher,
  ) {}

  async loadContentSpeed(playlistId: string, signal?: AbortSignal): Promise<ContentSpeedInfo> {
    const stored = await this.service
      .fetchCachedContentSpeed(playlistId, signal)
      .catch(ignoreExpectedFailure);
    if (stored && !stored.stale) return stored;
    const contribution = this.#contributeContentSpeed(playlistId, signal);
    if (stored) return (await contribution.catch(ignoreExpectedFailure)) ?? stored;
    return (await contribution) ?? this.service.analyzeContentSpeed(playlistId, signal);
  }

  /** Returns null when the device has nothing to contribute. */
  async #contributeContentSpeed(playlistId: string, signal?: AbortSignal) {
    const { service, films } = this;
    if (!this.#hasFilmsOf(playlistId)) return null;
    const candidates = await service
      .fetchContentSpeedCandidates(playlistId, signal)
      .catch(ignoreExpectedFailure);
    await films.titlesIndexed();
    // The viewer may have switched playlists in the meantime.
    if (!candidates || !this.#hasFilmsOf(playlistId)) return null;
    const entries = buildContentSpeedSubmission(candidates, this.matcher);
    return entries.length > 0
      ? service.submitContentSpeed(playlistId, entries, films.items.length, signal)
      : null;
  }

  #hasFilmsOf(playlistId: string) {
    const { activePlaylistId, isLoading, hasPages, items } = this.films;
    return activePlaylistId === playlistId && !isLoading && items.length > 0 && !hasPages;
  }
}
