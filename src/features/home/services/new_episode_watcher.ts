import type * as Api from '#api/index.ts';
import { HOUR_MS, isYoungerThan } from '#core/days.ts';
import { pathTo } from '#core/net/path_to.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject, type Row } from '#core/read_values.ts';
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
import type { Preferences } from '#platform/platform.ts';
import { placeholderSeries } from '#provider/catalogue/placeholders.ts';
import type { Series } from '#provider/catalogue/records.ts';
import { type ReportHttp, sendReport } from './send_report.ts';

const BETWEEN_CHECKS_MS = 6 * HOUR_MS;
/** These two spare the provider's server. */
const MOST_FETCHES = 12;
const BETWEEN_FETCHES_MS = 400;
const keyFor = (playlistId: string) => `new_episode_watch_v2:${playlistId}`;

interface NewEpisodeParts extends Pick<LibraryServices, 'favourites' | 'watchProgress'> {
  readonly http: ReportHttp;
  readonly activeProvider: Pick<ActiveProvider, 'client'>;
  readonly series: CatalogueServices['series'];
  readonly catalogueMatcher: CatalogueServices['catalogueMatcher'];
  readonly episodeLists: CatalogueServices['episodeLists'];
  readonly playlists: Pick<PlaylistStore, 'activePlaylist'>;
  readonly platform: { readonly preferences: Pick<Preferences, 'getText' | 'set'> };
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
   * At most once in six hours, but a list on the device is asked whenever it has been read anew. Never rejects.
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
    const { http, activeProvider, episodeLists, platform } = this.parts;
    const client = activeProvider.client!;
    const isOnDevice = client.listReadAt !== undefined;
    const storageKey = keyFor(playlistId);
    const stored = parseJson(platform.preferences.getText(storageKey));
    const before: Row = isObject(stored) ? stored : {};

    // With another login the series ids would name other series.
    const { generation } = client;
    const isSameLogin = () => activeProvider.client === client && client.generation === generation;
    const [readAt] = await Promise.all([client.listReadAt?.(), episodeLists.load()]);
    if (!isSameLogin()) return;
    const isDue = isOnDevice
      ? readAt !== null && readAt !== before._list
      : !isYoungerThan(BETWEEN_CHECKS_MS, Date.parse(String(before._at)));
    /** A sign-out and another address of the provider forget the episodes, without which a series has no card. */
    const isForgotten = ({ series: { id }, isWatched }: FollowedSeries) =>
      isWatched &&
      episodeLists.readDateOf(id) === undefined &&
      !isYoungerThan(BETWEEN_CHECKS_MS, episodeLists.checkedAt(id));
    // Those that have waited longest come first, so that all get their turn.
    const candidates = this.#followedSeries()
      .filter((followed) => isDue || isForgotten(followed))
      .sort((one, other) => episodeLists.checkedAt(one.series.id) - episodeLists.checkedAt(other.series.id));
    if (!isDue && candidates.length === 0) return;

    const after = { ...before };
    const found = new Map<string, { item: Api.NewEpisode; former: object }>();
    let fetched = 0;
    for (const { series, id } of candidates) {
      if (fetched === MOST_FETCHES && !isOnDevice) break;
      const { id: seriesId, addedAt } = series;
      const known = knownSeries(before, seriesId, id.tmdbId);
      if (addedAt && known?.lm === addedAt && episodeLists.readDateOf(seriesId) === addedAt) continue;
      if (fetched++ > 0 && !isOnDevice) await pause(BETWEEN_FETCHES_MS);
      if (!isSameLogin()) return;
      // A page or the player may have read the series before this search has met it.
      const formerLatest = known ? numberOf(known) : latestOf(episodeLists.of([seriesId]).episodes);
      const detail = await episodeLists.read(seriesId);
      if (!isSameLogin()) return;
      episodeLists.noteCheck(seriesId);
      const latest = detail && latestOf(episodesInOrder([episodesOf(detail)]));
      if (!latest) continue;
      const { season, episodeNum: episode } = latest;
      const isNamed = detail.areSeasonsNamed === true;
      const seen = {
        ...{ lm: addedAt ?? '', s: season, e: episode, t: id.tmdbId, sid: seriesId },
        ...(isNamed && { named: true }),
      };
      const key = `s${seriesId}`;
      after[key] = seen;
      // Earlier versions filed it under its TMDB id.
      if (known && known !== before[key]) delete after[`t${known.t}`];
      // Numbers that are read in another way say nothing of what is new.
      const isComparable = !known || (known.named === true) === isNamed;
      if (isComparable && formerLatest && isBefore(formerLatest, latest)) {
        const former = known ?? { ...seen, lm: '', s: formerLatest.season, e: formerLatest.episodeNum };
        found.set(key, { item: { ...id, season, episode }, former });
      }
    }

    const path = pathTo('/playlists/:id/new-episodes', { id: playlistId });
    const items = [...found.values()].map(({ item }) => item);
    const isDelivered = items.length === 0 || (await sendReport(http, path, { items }));
    // With their old entries back, undelivered episodes are reported again at the next check.
    if (!isDelivered) for (const [key, { former }] of found) after[key] = former;
    if (isDue) after._at = new Date().toISOString();
    if (isDue && isDelivered) after._list = readAt;
    await platform.preferences.set(storageKey, JSON.stringify(after));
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
    return series.distinct(followed.keys(), followed.size).map((each) => followed.get(each)!);
  }

  #listedSeries(series: Omit<WantedTitle, 'kind'>) {
    const wanted = { ...series, kind: 'series', isOwn: true, sameKindOnly: true } as const;
    const entry = entryOf(this.parts.catalogueMatcher.find(wanted));
    return entry?.kind === 'series' ? entry : null;
  }

  #seriesForProgressEntry(entry: WatchProgressItem) {
    const { seriesId, title, tmdbId } = entry;
    const { catalogueMatcher, series } = this.parts;
    const found = this.#listedSeries({ item: catalogueMatcher.itemOf(seriesId), title, tmdbId });
    if (found) return found;
    return series.hasPages && seriesId !== undefined && !entry.elsewhere
      ? placeholderSeries(seriesId, { title, posterUrl: null, backdropUrl: null, tmdbId: tmdbId ?? null })
      : null;
  }
}

/** What the last search has found, unless the provider has given the id to another series since. */
function knownSeries(stored: Row, seriesId: number, tmdbId: Api.NewEpisode['tmdbId']) {
  const known = Object.values(stored).find(
    (value): value is Row => isObject(value) && value.sid === seriesId,
  );
  return known && (known.t ?? tmdbId) === tmdbId ? known : null;
}

const numberOf = (value: Row): EpisodeNumber => ({ season: Number(value.s), episodeNum: Number(value.e) });

/** Specials, which are season 0, do not count. */
const latestOf = (episodes: readonly EpisodeNumber[]) =>
  episodes.findLast(({ season, episodeNum }) => season > 0 && episodeNum > 0) ?? null;

/** The latest episode of a series that an earlier search has found. */
export function lastAnnouncedEpisode(
  preferences: Pick<Preferences, 'getText'>,
  playlistId: string,
  seriesId: number,
) {
  const stored = parseJson(preferences.getText(keyFor(playlistId)));
  const found = Object.values(isObject(stored) ? stored : {}).find(
    (value): value is Row => isObject(value) && value.sid === seriesId,
  );
  return found ? numberOf(found) : null;
}
