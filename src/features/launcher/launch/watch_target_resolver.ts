import { waitAtMost } from '#core/wait_at_most.ts';
import {
  type CatalogueServices,
  entryOf,
  episodesOf,
  tmdbIdsConflict,
  type WantedTitle,
} from '#features/catalogue';
import { isStillWatched, versionIdsOf, type WatchProgressItem, watchedTitle } from '#features/library';
import type { ActiveProvider } from '#features/playlists';

/** How long a resume waits for the provider's word on an id that is probably right. */
const CHECK_MS = 900;
/** How long it waits when the id is probably wrong. */
const SEARCH_MS = 8000;
const REFRESH_MS = 20_000;

export interface WatchTarget {
  /** The stream id of the film, or the id of the series. */
  readonly id: number;
  /** The provider has renumbered the title since the entry was saved, and so its episodes too. */
  readonly isMoved: boolean;
}

/**
 * Checks the ids of a progress entry against the playlist, and looks for the title again when they have gone
 * to another one. It returns null only on evidence that the title is gone; in doubt the stored ids are tried. Undefined if
 * another title has these, and the provider does not answer.
 */
export class WatchTargetResolver {
  /**
   * The ids that the provider was asked about while only a stored list was there. An answer that is too late for one
   * resume counts for the next: a television resumes in two steps.
   */
  readonly #checks = new Map<string, Promise<boolean>>();

  constructor(
    private readonly catalogue: Pick<
      CatalogueServices,
      'films' | 'series' | 'catalogueMatcher' | 'episodeLists'
    > & {
      readonly activeProvider: Pick<ActiveProvider, 'client'>;
    },
  ) {}

  /**
   * Earlier versions took some episodes of M3U lists for films, or for episodes of another series. Their
   * entries are returned as those of the series that has the episode now, others as they are.
   */
  async asListed(entry: WatchProgressItem): Promise<WatchProgressItem> {
    const { films, series, activeProvider, episodeLists } = this.catalogue;
    const { streamId, elsewhere } = entry;
    const isKnown = isEpisodeEntry(entry) ? series.byId(entry.seriesId) : films.byId(streamId);
    if (isKnown || elsewhere) return entry;
    const seriesId = await activeProvider.client?.seriesOfEpisode?.(streamId);
    const listed = seriesId && series.byId(seriesId);
    if (!listed) return entry;
    const episodes = episodesOf(await episodeLists.read(seriesId));
    const episode = episodes.find(({ id }) => Number(id) === streamId);
    if (!episode) return entry;
    const { season: seasonNumber, episodeNum: episodeNumber } = episode;
    return { ...entry, mediaType: 'episode', title: listed.name, seriesId, seasonNumber, episodeNumber };
  }

  async resolve(entry: WatchProgressItem): Promise<WatchTarget | null | undefined> {
    const { films, series } = this.catalogue;
    const storedId = isEpisodeEntry(entry) ? entry.seriesId : entry.streamId;
    const titles = isEpisodeEntry(entry) ? series : films;
    const stored = { id: storedId, isMoved: false };
    if (titles.hasPages) return this.#askForNumber(entry, storedId);

    let place = await this.#find(entry, storedId);
    const isDoubtful = () => (place === null ? hasOwnNumber(entry) : this.#isRenumbered(entry, place));
    if (!titles.isLoaded && (await isDoubtful())) {
      await waitAtMost(REFRESH_MS, titles.waitForFreshItems(), null);
      place = await this.#find(entry, storedId);
    }
    if (place === storedId) return stored;
    if (place !== null) return { id: place, isMoved: true };

    // The provider may have given the title another name.
    const held = titles.byId(storedId);
    const isGone = tmdbIdsConflict(held?.tmdbId, entry.tmdbId) || (!held && titles.canTellMissing);
    if (titles.isLoaded && isGone) return null;
    const isElsewhere =
      storedId < 0 || (await this.#ask(storedId, this.#wantedBy(entry))).status === 'missing';
    return isElsewhere ? this.#seek(entry) : stored;
  }

  /** Like `resolve`, for downloads. It does not wait for the provider, and returns the stored id if it knows nothing better. */
  async resolveOnDevice(entry: WatchProgressItem): Promise<WatchTarget> {
    const storedId = isEpisodeEntry(entry) ? entry.seriesId : entry.streamId;
    const place = await this.#find(entry, storedId);
    return { id: place ?? Math.abs(storedId), isMoved: false };
  }

  /** A portal holds more titles than its list, and what the list has of earlier may have other numbers by now. */
  async #askForNumber(entry: WatchProgressItem, storedId: number) {
    const { films, series } = this.catalogue;
    const titles = isEpisodeEntry(entry) ? series : films;
    const place = await this.#find(entry, storedId);
    const held = titles.byId(storedId);
    // Providers correct the dates of their series.
    const saved = { ...watchedTitle(entry), year: isEpisodeEntry(entry) ? null : entry.year };
    const wanted = held && isStillWatched(entry, held) ? held : saved;
    const id = await titles.presentId(storedId, wanted, place ?? storedId);
    if (id === null) return this.#seek(entry);
    return id === undefined ? id : { id, isMoved: id !== storedId };
  }

  /** The title may have another name there. */
  async #seek(entry: WatchProgressItem): Promise<WatchTarget | null> {
    const seeking = this.catalogue.catalogueMatcher.seek(this.#wantedBy(entry));
    const found = entryOf(await waitAtMost(SEARCH_MS, seeking, { status: 'unsure' } as const));
    return found && { id: found.id, isMoved: true };
  }

  /**
   * The id under which the catalogue has the title. The stored one counts if it is any
   * version, or cannot be checked.
   */
  async #find(entry: WatchProgressItem, storedId: number) {
    const { films, series, catalogueMatcher } = this.catalogue;
    const titles = isEpisodeEntry(entry) ? series : films;
    let found = catalogueMatcher.find(this.#wantedBy(entry));
    // A complete list without the id has the title under another one, or not at all.
    if (found.status === 'unsure' && (!found.id || titles.isComplete)) {
      await titles.titlesIndexed();
      found = catalogueMatcher.find(this.#wantedBy(entry));
    }
    if (found.status !== 'listed') return found.status === 'unsure' ? (found.id ?? null) : null;
    // Only another part of its series may be left with its TMDB id.
    if (found.method === 'tmdb' && !isStillWatched(entry, found.entry)) return null;
    return versionIdsOf(found.entry).includes(storedId) ? storedId : found.entry.id;
  }

  /** The stored copy of a list may be as old as the entry, so only the provider can tell. */
  #isRenumbered(entry: WatchProgressItem, id: number) {
    const key = JSON.stringify([this.catalogue.films.activePlaylistId, entry.mediaType, id, entry.title]);
    const ask = async () => {
      const { status } = await this.catalogue.catalogueMatcher.confirm(id, this.#wantedBy(entry));
      // The provider may answer the next time.
      if (status === 'unsure') this.#checks.delete(key);
      return status === 'missing';
    };
    const check = this.#checks.get(key) ?? ask();
    this.#checks.set(key, check);
    return waitAtMost(CHECK_MS, check, false);
  }

  #wantedBy(entry: WatchProgressItem): WantedTitle {
    const { streamId, title, tmdbId, year, durationMs } = entry;
    const { catalogueMatcher } = this.catalogue;
    const saved = { title, tmdbId, year, durationMs, isOwn: true, sameKindOnly: true };
    return isEpisodeEntry(entry)
      ? {
          ...saved,
          kind: 'series',
          item: catalogueMatcher.itemOf(entry.seriesId),
          episode: {
            episodeId: streamId,
            season: entry.seasonNumber ?? null,
            episodeNumber: entry.episodeNumber ?? null,
          },
        }
      : { ...saved, kind: 'movie', item: catalogueMatcher.itemOf(streamId) };
  }

  #ask(id: number, wanted: WantedTitle) {
    const { catalogueMatcher } = this.catalogue;
    return waitAtMost(SEARCH_MS, catalogueMatcher.confirm(id, wanted), { status: 'unsure' } as const);
  }
}

/** Another title has the stream's number since, so only name and episode lead to it. */
export const hasOwnNumber = ({ streamId }: WatchProgressItem) => streamId < 0;

/** An episode that was saved without its series is treated as a film. */
export const isEpisodeEntry = (
  entry: WatchProgressItem,
): entry is WatchProgressItem & { readonly seriesId: number } =>
  entry.mediaType === 'episode' && entry.seriesId !== undefined;
