import type * as Api from '#api/index.ts';
import { HOUR_MS, isYoungerThan } from '#core/days.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import {
  type CatalogueServices,
  type EpisodeNumber,
  entryOf,
  episodesInOrder,
  episodesOf,
  isBefore,
  type WantedTitle,
} from '#features/catalogue';
import type { LibraryServices, WatchProgressItem } from '#features/library';
import type { ActiveProvider, PlaylistStore } from '#features/playlists';
import type { ProfileStore } from '#features/profiles';
import type { Preferences } from '#platform/platform.ts';
import { placeholderSeries } from '#provider/catalogue/placeholders.ts';
import type { Series } from '#provider/catalogue/records.ts';
import { type EpisodeNote, EpisodeNotes, type ListedSeries, shareFormerNotes } from './episode_notes.ts';
import { type ReportHttp, sendReport } from './send_report.ts';

const BETWEEN_CHECKS_MS = 6 * HOUR_MS;
/** These two spare the provider's server. */
const MOST_FETCHES = 12;
const BETWEEN_FETCHES_MS = 400;
/** A portal that takes longer to find a series by its name is asked for no other one. */
const LONGEST_SEARCH_MS = 5000;
/** After so many series without an answer, the provider is left alone for a while. */
const MOST_SILENT = 3;
const AFTER_SILENCE_MS = HOUR_MS / 2;

interface NewEpisodeParts extends Pick<LibraryServices, 'favourites' | 'watchProgress'> {
  readonly http: ReportHttp & Pick<BackendClient, 'currentProfileId' | 'forProfile'>;
  readonly activeProvider: Pick<ActiveProvider, 'client'>;
  readonly series: CatalogueServices['series'];
  readonly catalogueMatcher: CatalogueServices['catalogueMatcher'];
  readonly episodeLists: CatalogueServices['episodeLists'];
  readonly playlists: Pick<PlaylistStore, 'activePlaylist'>;
  readonly profiles: Pick<ProfileStore, 'profileList'>;
  readonly platform: { readonly preferences: Pick<Preferences, 'getText' | 'set' | 'remove'> };
}

interface FollowedSeries {
  readonly series: Series;
  /** By which the backend knows it: its TMDB id, or that of the playlist where film data has none for it. */
  readonly id: Omit<Api.NewEpisode, 'season' | 'episode'>;
  readonly isWatched: boolean;
}

/**
 * Looks for new episodes of the series that the viewer follows, and reports them so that the backend can
 * notify. Reading them also tells "Continue watching" what follows the last seen episode.
 */
export class NewEpisodeWatcher {
  #isBusy = false;

  constructor(private readonly parts: NewEpisodeParts) {}

  /**
   * At most once in six hours for each profile, but a list on the device is asked whenever it has been read anew. Never
   * rejects.
   */
  async checkNewEpisodes() {
    const { playlists, series, activeProvider } = this.parts;
    const playlist = playlists.activePlaylist;
    if (this.#isBusy || !playlist || playlist.status === 'offline') return;
    // A portal delivers its lists in pages, which are never all there.
    if (!series.isLoaded || !(series.canTellMissing || series.hasPages) || !activeProvider.client) return;
    if (series.activePlaylistId !== playlist.id) return;
    this.#isBusy = true;
    try {
      await this.#check(playlist.id).catch(ignoreExpectedFailure);
    } finally {
      this.#isBusy = false;
    }
  }

  async #check(playlistId: string) {
    const { http, activeProvider, episodeLists, profiles, platform } = this.parts;
    const profileId = http.currentProfileId;
    if (!profileId) return;
    const client = activeProvider.client!;
    const isOnDevice = client.listReadAt !== undefined;
    const profileIds = profiles.profileList.map(({ id }) => id);
    await shareFormerNotes(platform.preferences, playlistId, profileIds);
    const notes = new EpisodeNotes(platform.preferences, playlistId, profileId);
    if (isYoungerThan(AFTER_SILENCE_MS, notes.failedAt)) return;

    // With another login the series ids would name other series.
    const { generation } = client;
    const isSameLogin = () => activeProvider.client === client && client.generation === generation;
    const [readAt] = await Promise.all([client.listReadAt?.(), episodeLists.load()]);
    const isDue = isOnDevice
      ? readAt !== null && readAt !== notes.list
      : !isYoungerThan(BETWEEN_CHECKS_MS, notes.searchedAt);
    /** A sign-out and another address of the provider forget the episodes, without which a series has no card. */
    const isForgotten = ({ series: { id }, isWatched }: FollowedSeries) =>
      isWatched &&
      episodeLists.readDateOf(id) === undefined &&
      !isYoungerThan(BETWEEN_CHECKS_MS, episodeLists.checkedAt(id));
    // Those that have waited longest come first, so that all get their turn.
    const findCandidates = () =>
      this.#followedSeries()
        .filter((followed) => isDue || isForgotten(followed))
        .sort(
          (one, other) => episodeLists.checkedAt(one.series.id) - episodeLists.checkedAt(other.series.id),
        );
    let isSlow = false;
    const presentIdOf = async (wanted: Series) => {
      const { series } = this.parts;
      const isPresent = series.isPresent(wanted.id, wanted);
      if (isPresent || isSlow) return isPresent === false ? null : wanted.id;
      const askedAt = Date.now();
      const id = await series.presentId(wanted.id, wanted);
      // Some portals never answer a search, and the viewer needs the connections.
      isSlow = !isYoungerThan(LONGEST_SEARCH_MS, askedAt);
      await pause(BETWEEN_FETCHES_MS);
      return id;
    };
    // A portal may have given their numbers to other series. What it finds is in the list then, under the present one.
    for (const { series } of findCandidates().slice(0, MOST_FETCHES))
      if (isSameLogin()) await presentIdOf(series);
    await this.parts.series.titlesIndexed();
    notes.follow(await this.parts.series.moved(notes.kept));
    // What is followed now may be another viewer's.
    if (!isSameLogin() || http.currentProfileId !== profileId) return;
    const candidates = findCandidates();
    // The lists of what is followed may still be on their way.
    if (candidates.length === 0) return;

    const found: { item: Api.NewEpisode; former: EpisodeNote }[] = [];
    let [fetched, answered] = [0, 0];
    for (const { series, id } of candidates) {
      if (answered === 0 && fetched === MOST_SILENT) break;
      if (fetched === MOST_FETCHES && !isOnDevice) break;
      const { id: seriesId, addedAt } = series;
      const known = notes.of(series);
      if (addedAt && known?.date === addedAt && episodeLists.readDateOf(seriesId) === addedAt) continue;
      if ((await presentIdOf(series)) !== seriesId) continue;
      if (fetched++ > 0 && !isOnDevice) await pause(BETWEEN_FETCHES_MS);
      if (!isSameLogin()) return;
      // A page or the player may have read the series before this search has met it.
      const formerLatest = known?.latest ?? latestOf(episodeLists.of([seriesId]).episodes);
      const detail = await episodeLists.read(seriesId);
      if (!isSameLogin()) return;
      episodeLists.noteCheck(seriesId);
      if (detail) answered++;
      const latest = detail && latestOf(episodesInOrder([episodesOf(detail)]));
      if (!latest) continue;
      const note: EpisodeNote = {
        seriesId,
        name: series.rawName ?? series.name,
        tmdbId: id.tmdbId ?? null,
        latest,
        date: addedAt ?? '',
        areSeasonsNamed: detail.areSeasonsNamed === true,
      };
      notes.put(note);
      // Numbers that are read in another way say nothing of what is new.
      const isComparable = !known || known.areSeasonsNamed === note.areSeasonsNamed;
      if (isComparable && formerLatest && isBefore(formerLatest, latest))
        found.push({
          item: { ...id, season: latest.season, episode: latest.episodeNum },
          former: known ?? { ...note, date: '', latest: formerLatest },
        });
    }

    const path = pathTo('/playlists/:id/new-episodes', { id: playlistId });
    const items = found.map(({ item }) => item);
    const isDelivered = items.length === 0 || (await sendReport(http.forProfile(profileId), path, { items }));
    // With their old notes back, undelivered episodes are reported again at the next search.
    if (!isDelivered) for (const { former } of found) notes.put(former);
    const isSilent = fetched > 0 && answered === 0;
    if (isSilent) notes.failedAt = Date.now();
    else if (isDue) notes.searchedAt = Date.now();
    if (isDue && isDelivered && !isSilent) notes.list = readAt;
    await notes.save();
  }

  /**
   * First the series being watched, most recent first, then the favourites. Of several versions, the first one
   * counts.
   */
  #followedSeries() {
    const { watchProgress, favourites, playlists, series } = this.parts;
    const hasFilmData = playlists.activePlaylist?.hasFilmData;
    const followed = new Map<Series, FollowedSeries>();
    const add = (found: Series | null, fallbackId: number | null | undefined, isWatched: boolean) => {
      if (!found || followed.has(found)) return;
      const tmdbId = found.tmdbId ?? fallbackId;
      if (!hasFilmData)
        followed.set(found, { series: found, id: { seriesId: found.id, title: found.name }, isWatched });
      else if (tmdbId) followed.set(found, { series: found, id: { tmdbId }, isWatched });
    };
    const watched = new Set<string>();
    for (const entry of watchProgress.items) {
      const key = `${entry.seriesId} ${entry.tmdbId} ${entry.title}`;
      if (entry.mediaType === 'episode' && !watched.has(key))
        add(this.#seriesForProgressEntry(entry), entry.tmdbId, true);
      watched.add(key);
    }
    for (const { tmdbId } of favourites.favouriteSeries) add(this.#listedSeries({ tmdbId }), tmdbId, false);
    return series.firstOfEach(followed.keys()).map((each) => followed.get(each)!);
  }

  #listedSeries(series: Omit<WantedTitle, 'kind'>) {
    const wanted = { ...series, kind: 'series', isOwn: true, sameKindOnly: true } as const;
    const entry = entryOf(this.parts.catalogueMatcher.find(wanted));
    return entry?.kind === 'series' ? entry : null;
  }

  #seriesForProgressEntry(entry: WatchProgressItem) {
    const { seriesId, title, tmdbId, year } = entry;
    const { catalogueMatcher, series } = this.parts;
    const found =
      this.#listedSeries({ item: catalogueMatcher.itemOf(seriesId), title, tmdbId }) ??
      // Under another number, a series with a date is found by its year.
      this.#listedSeries({ title, tmdbId, year });
    if (found) return found;
    return series.hasPages && seriesId !== undefined && !entry.elsewhere
      ? placeholderSeries(seriesId, { title, posterUrl: null, backdropUrl: null, tmdbId: tmdbId ?? null })
      : null;
  }
}

/** Specials, which are season 0, do not count. */
const latestOf = (episodes: readonly EpisodeNumber[]) =>
  episodes.findLast(({ season, episodeNum }) => season > 0 && episodeNum > 0) ?? null;

/** The latest episode of a series that an earlier search has found for this profile. */
export const lastAnnouncedEpisode = (
  preferences: Pick<Preferences, 'getText' | 'set'>,
  playlistId: string,
  profileId: string | null,
  series: ListedSeries,
) => (profileId && new EpisodeNotes(preferences, playlistId, profileId).of(series)?.latest) || null;
