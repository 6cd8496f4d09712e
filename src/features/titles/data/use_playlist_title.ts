import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import type { TitleLook } from '#core/titles.ts';
import {
  type CatalogueTitle,
  durationMinutesFromText,
  episodesOf,
  type FilmDetail,
  genresOf,
  type KnownFacts,
  knownTitle,
  ratingOfTitle,
  yearOfTitle,
} from '#features/catalogue';
import type { TitleRequest } from '#features/launcher';
import { findFilmProgress, newBookmark, resumable } from '#features/library';
import { backendTitle, useShownTitle } from '#features/metadata';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { countSeasons, type EpisodeItem, type SeriesDetail } from '#provider/catalogue/series_detail.ts';
import type { DetailHeaderData } from '../parts/header/detail_header_controller.ts';
import { showVersionSheet } from '../parts/show_versions.ts';
import { useTitles } from '../titles_services.ts';
import { averageEpisodeMinutes } from './episode_rules.ts';
import { FilmDetailStore } from './film_detail_store.ts';
import type { PlaylistTitleStore } from './playlist_title_store.ts';
import { SeriesDetailStore } from './series_detail_store.ts';
import { NO_NAME } from './title_facts.ts';
import { usePagePlaylist } from './use_page_playlist.ts';

/**
 * Everything that a page of a playlist's film shows and does, in either layout.
 * Another film needs a new `key`.
 */
export function useFilmDetail(opened: Film) {
  const services = useTitles();
  const [page] = useState(() => new FilmDetailStore(services, opened));
  const common = usePlaylistTitle(page);
  const films = useNotifier(services.films, (films) => films.items);
  const { detail, progressItems } = common;
  const film = page.title;
  const facts: KnownFacts & { genres: readonly string[] } = {
    kind: 'movie',
    rating: ratingOfTitle(film, detail, films),
    year: yearOfTitle(film, detail),
    minutes: Math.floor((detail?.durationSecs ?? 0) / 60) || durationMinutesFromText(detail?.duration),
    duration: detail?.duration ?? null,
    seasonCount: null,
    episodeCount: null,
    genres: genresOf(detail),
    director: detail?.director ?? null,
    quality: page.qualityLabel,
  };
  return {
    ...common,
    ...useDescription(film, detail && { ...detail, cover: detail.posterUrl }, facts, common.isSettled),
    page,
    film,
    /** The entry that playback would continue from. */
    resumeEntry: resumable(findFilmProgress(progressItems, film)),
    /** 0 starts from the beginning. */
    play: (startPositionMs?: number) => common.launch({ ...page.request, startPositionMs }),
    playOffline: () => common.launch({ ...page.request, isOffline: true }),
  };
}

/** The same for a series. Its seasons and episodes are on `page`. */
export function useSeriesDetail(opened: Series) {
  const services = useTitles();
  const [page] = useState(() => new SeriesDetailStore(services, opened));
  const common = usePlaylistTitle(page);
  const listed = useNotifier(services.series, (store) => store.items);
  const { detail } = common;
  const series = page.title;
  // A television draws the page at each key, and a long series has thousands of episodes.
  const { episodeCount, minutes } = useMemo(
    () => ({ episodeCount: episodesOf(detail).length, minutes: averageEpisodeMinutes(detail, series) }),
    [detail, series],
  );
  const facts: KnownFacts & { genres: readonly string[] } = {
    kind: 'series',
    rating: ratingOfTitle(series, detail, listed),
    year: yearOfTitle(series, detail),
    minutes,
    duration: null,
    seasonCount: detail && countSeasons(detail.episodesBySeason.keys()),
    episodeCount,
    genres: genresOf(detail?.genre ? detail : series),
    director: detail?.director || series.director,
    quality: page.qualityLabel,
  };
  return {
    ...common,
    ...useDescription(series, detail, facts, common.isSettled),
    page,
    series,
    hasEpisodes: episodeCount > 0,
    /** What the main button continues with. */
    next: page.nextEpisode,
    /** Without an episode it plays what the main button stands for. */
    play: (episode?: EpisodeItem, startPositionMs?: number) =>
      common.launch({ ...page.request, episode, startPositionMs }),
    playOffline: (episode: EpisodeItem) => common.launch({ ...page.request, episode, isOffline: true }),
  };
}

function usePlaylistTitle<Title extends CatalogueTitle, Detail extends FilmDetail | SeriesDetail>(
  page: PlaylistTitleStore<Title, Detail>,
) {
  const { launcher, watchProgress } = useTitles();
  const screen = useScreen();
  const state = useNotifier(page, (p) => p.state);
  const { detail, version, isSettled, versions } = state;
  const launchOptions = () => ({ signal: page.signal, onVersionChanged: page.onVersionChanged });

  const playPending = useEffectEvent(
    () => void launcher.playPendingAutoplay(screen, page.request, launchOptions()),
  );
  useEffect(() => {
    const stop = page.start();
    // In development React runs an effect twice, and the intent can be taken only once.
    const timer = setTimeout(playPending);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [page]);

  useAskAgain(page);
  const hasDetail = detail !== null;
  useEffect(() => {
    if (hasDetail && version) void launcher.prefetch(page.request);
  }, [launcher, page, hasDetail, version]);

  const playlistId = usePagePlaylist();

  async function chooseVersion() {
    const version = await showVersionSheet(screen, {
      versions,
      chosen: page.chosenVersion,
      activePlaylistId: playlistId,
      optionOf: page.optionOf,
    });
    if (version && screen.isMounted()) page.selectVersion(version);
  }

  return {
    ...state,
    playlistId,
    isLoading: !detail && !isSettled,
    hasFailed: !detail && isSettled,
    isLaunching: useNotifier(launcher, (l) => l.launching !== null),
    progressItems: useNotifier(watchProgress, (progress) => progress.items),
    launch: (request: TitleRequest) => void launcher.play(screen, request, launchOptions()),
    /** Opens the version sheet. Undefined while there is only one version. */
    chooseVersion: versions.length > 1 ? () => void chooseVersion() : undefined,
  };
}

/** What the header, the heart and the watch-later button need to know. */
function useDescription(
  title: CatalogueTitle,
  detail: Pick<SeriesDetail, 'cover' | 'backdropUrl' | 'logoUrl' | 'plot' | 'trailerUrl'> | null,
  facts: KnownFacts & { genres: readonly string[] },
  isSettled: boolean,
) {
  const { playlists } = useTitles();
  const listed = knownTitle(title, playlists.activePlaylist?.id ?? '');
  const shown = useShownTitle(listed, { posterSize: 'w500', isPage: true });
  const name = shown.name ?? NO_NAME;
  const posterUrl = shown.posterUrl || detail?.cover || null;
  const known = {
    ...listed,
    posterUrl,
    backdropUrl: detail?.backdropUrl ?? title.backdropUrl,
    year: facts.year,
    rating: facts.rating,
  };
  const { kind, tmdbId } = known;
  const headerData: DetailHeaderData = {
    tmdbId,
    kind,
    name,
    detailsSettled: isSettled,
    backdropCandidates: [detail?.backdropUrl, title.backdropUrl],
    posterCandidates: [shown.posterUrl, detail?.cover],
    preferArtworkBackdrop: true,
    logoTitleAllowed: true,
    logoUrl: detail?.logoUrl,
  };
  // A remake can have the TMDB id of the original, whose year the details give then.
  const bookmark = newBookmark({ ...known, year: listed.year ?? known.year }, title.id);
  const overview = detail?.plot ?? null;
  const favourite =
    tmdbId === null ? null : backendTitle({ ...known, id: String(tmdbId), genres: facts.genres, overview });
  const look: TitleLook = { name: shown.name, posterUrl, backdropUrl: known.backdropUrl };
  return { name, facts, look, headerData, bookmark, favourite, trailerUrl: detail?.trailerUrl };
}
