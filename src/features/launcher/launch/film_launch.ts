import { numericId, type PlaylistItem } from '#core/titles.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import { entryMatchesTitle, isTmdbId, nameOfTitle, type VodMovieDetail } from '#features/catalogue';
import { type OfflinePlaybackTarget, offlineLaunch } from '#features/downloads';
import { findMovieProgress, resumable, type WatchProgressItem } from '#features/library';
import { tmdbLookupId } from '#features/metadata';
import type { VodLaunch } from '#features/player';
import { ratingOfTitle } from '#features/posters';
import { placeholderMovie } from '#sources/catalogue/placeholders.ts';
import type { StreamVariant, VodMovie } from '#sources/catalogue/records.ts';
import { cleanDisplayTitle } from '#text/title_keys.ts';
import { parseTitleYear } from '#text/title_years.ts';
import type { FilmRequest, LaunchFailure } from '../launch_request.ts';
import { movieReleaseYear, runtimeLabel, splitGenres } from '../rules/title_facts.ts';
import { findDownload, type LaunchContext } from './launch_parts.ts';
import type { WantedStream } from './stream_locator.ts';
import type { WatchTargetResolver } from './watch_target_resolver.ts';

const EXPLORER_VERSIONS_MS = 3000;

interface ChosenFilm {
  readonly movie: VodMovie;
  readonly item: PlaylistItem;
}

const listedItem = ({ playlistId }: LaunchContext, streamId: number) => ({
  playlistId,
  id: String(streamId),
});

export async function chooseFilm(
  context: LaunchContext,
  { movie, version }: FilmRequest,
): Promise<ChosenFilm> {
  if (version) return { movie, item: version };
  const picked = await context.services.versionChoices.pickMovieVersion(movie);
  return { movie: withTmdbId(picked.movie, movie.tmdbId), item: listedItem(context, picked.streamId) };
}

const withTmdbId = (movie: VodMovie, tmdbId: number | null | undefined) =>
  isTmdbId(movie.tmdbId) || !tmdbId ? movie : { ...movie, tmdbId };

export function filmStream(
  { catalogueId }: LaunchContext,
  { movie, item }: ChosenFilm,
  detail?: VodMovieDetail | null,
): WantedStream {
  const streamId = catalogueId(item);
  const version = movie.resolutions.find((each) => each.streamId === streamId);
  const described = detail?.streamId === streamId ? detail?.containerExtension : null;
  return {
    kind: 'movie',
    item,
    containerExtension: version?.containerExtension || described || movie.containerExtension || 'mp4',
    categoryId: movie.categoryId,
  };
}

export async function prepareFilm(context: LaunchContext, request: FilmRequest) {
  const { movie } = request;
  // Picking a version measures the network, which a downloaded film must not wait for.
  let download = await findFilmDownload(context, request);
  const chosen = download
    ? { movie, item: listedItem(context, download.entry.contentId) }
    : await chooseFilm(context, request);
  download ??= await findDownload(context, 'movie', [chosen.item]);
  const known = withTmdbId(chosen.movie, request.detail?.tmdbId);
  const saved = findMovieProgress(context.services.watchProgress.items, known, chosen.item);
  return launchOf(context, { ...request, movie: known }, chosen.item, saved, download);
}

export const findFilmDownload = (context: LaunchContext, { movie, version }: FilmRequest) =>
  findDownload(context, 'movie', [...(version ? [version] : []), listedItem(context, movie.streamId)]);

export async function prepareFilmResume(
  context: LaunchContext,
  resolver: WatchTargetResolver,
  entry: WatchProgressItem,
) {
  const download = await findDownload(context, 'movie', [listedItem(context, entry.streamId)]);
  // The stored id is nearly always right, so its address is requested while that is being checked.
  const stored = download ? null : filmOfEntry(context, entry, entry.streamId);
  if (stored)
    void context.locator.prefetch(
      filmStream(context, { movie: stored, item: listedItem(context, entry.streamId) }),
    );
  const target = download ? { id: entry.streamId } : await resolver.resolve(entry);
  const movie = target && filmOfEntry(context, entry, target.id);
  if (!movie) return 'gone';
  const versions =
    download || movie.resolutions.length > 0 ? undefined : explorerMovieVersions(context, movie);
  return launchOf(
    context,
    { kind: 'film', movie },
    listedItem(context, target.id),
    entry,
    download,
    versions,
  );
}

/** The catalogue's film with that id, or a stand-in made from the entry. */
export function filmOfEntry(
  { services }: Pick<LaunchContext, 'services'>,
  entry: WatchProgressItem,
  streamId: number,
) {
  const { title, posterUrl = null, backdropUrl = null, tmdbId = null } = entry;
  const listed = services.films.movieById(streamId);
  if (listed && (streamId !== entry.streamId || entryMatchesTitle(listed, title, tmdbId)))
    return {
      ...withTmdbId(listed, tmdbId),
      logo: posterUrl ?? listed.logo,
      backdropUrl: backdropUrl ?? listed.backdropUrl,
    };
  const standIn = placeholderMovie(streamId, { title, posterUrl, backdropUrl, tmdbId });
  const { containerExtension = null, categoryId = null } = entry;
  return standIn && { ...standIn, containerExtension, categoryId, resolutions: [] };
}

async function launchOf(
  context: LaunchContext,
  { movie, detail = null, startPositionMs }: FilmRequest,
  item: PlaylistItem,
  saved: WatchProgressItem | null,
  download: OfflinePlaybackTarget | null,
  lateVersions?: Promise<readonly StreamVariant[]>,
): Promise<VodLaunch | LaunchFailure> {
  const { services, locator, recorder, catalogueId } = context;
  const streamId = numericId(item) ?? undefined;
  const listedId = catalogueId(item);
  let playing = filmStream(context, { movie, item }, detail);
  // The catalogue's name is saved, because a resume recognises the film by it.
  const name = nameOfTitle(movie) || detail?.name || '';
  const posterUrl = detail?.posterUrl ?? movie.logo;
  const backdropUrl = detail?.backdropUrl ?? movie.backdropUrl;
  recorder.continueFrom(saved);
  const onProgress = (positionMs: number, durationMs: number) =>
    recorder.save({
      item: playing.item,
      mediaType: 'movie',
      title: name,
      positionMs,
      durationMs,
      posterUrl: posterUrl ?? undefined,
      backdropUrl: backdropUrl ?? undefined,
      containerExtension: playing.containerExtension,
      tmdbId: movie.tmdbId ?? undefined,
      categoryId: movie.categoryId ?? undefined,
    });
  const year = movieReleaseYear(detail) ?? parseTitleYear(movie.rawName);
  const common = {
    title: cleanDisplayTitle(name) || name,
    subtitle: [year, runtimeLabel(detail)].filter(Boolean).join(' · ') || undefined,
    year: Number(year) || null,
    tmdbId: movie.tmdbId,
    movieId: streamId,
    playlistId: item.playlistId,
  };
  const savedPositionMs = resumable(saved)?.positionMs ?? 0;

  if (download) {
    const offline = offlineLaunch(services, download);
    return {
      ...offline,
      ...common,
      startPositionMs: startPositionMs ?? offline.startPositionMs ?? savedPositionMs,
      onProgress(positionMs, durationMs) {
        offline.onProgress(positionMs, durationMs);
        onProgress(positionMs, durationMs);
      },
    };
  }

  const lateMovieDetail =
    listedId === null || detail?.tmdbCast?.length ? undefined : fullDetail(context, listedId);
  const streamUrl = await locator.addressOf(playing);
  if (!streamUrl) return 'noAddress';
  const versions =
    (await lateVersions) ?? movie.resolutions.filter((each) => !each.isBackup || each.streamId === streamId);
  return {
    ...common,
    kind: 'film',
    streamUrl,
    posterUrl,
    backdropUrl,
    plot: detail?.plot,
    rating: ratingOfTitle(movie, detail, services.films.movies),
    genres: splitGenres(detail),
    cast: detail?.tmdbCast,
    xrayData: detail?.xray,
    lateMovieDetail,
    containerExtension: playing.containerExtension,
    startPositionMs: startPositionMs ?? savedPositionMs,
    onProgress,
    versions,
    versionStreamId: streamId,
    versionLabel: versions.find((version) => version.streamId === streamId)?.quality,
    resolveVersionUrl:
      versions.length < 2
        ? undefined
        : (id, containerExtension) =>
            locator.addressOf({ ...playing, item: listedItem(context, id), containerExtension }),
    onVersionChanged({ streamId: id, containerExtension }) {
      playing = { ...playing, item: listedItem(context, id), containerExtension };
      services.versionChoices.rememberMovieQualityChoice(movie, id);
      context.onVersionChanged?.(id);
    },
  };
}

async function fullDetail({ services }: LaunchContext, streamId: number) {
  let latest: VodMovieDetail | null = null;
  for await (const detail of services.films.movieInfoStream(streamId, { withTmdb: true })) latest = detail;
  return latest;
}

/** For a film that the device's list lacks: the versions that the backend knows in this playlist. */
async function explorerMovieVersions(
  { services, playlistId }: LaunchContext,
  movie: VodMovie,
): Promise<StreamVariant[]> {
  if (!isTmdbId(movie.tmdbId)) return [];
  const request = services.explorerService.getVersions(tmdbLookupId(movie.tmdbId), 'movie');
  const sources = (await waitAtMost(EXPLORER_VERSIONS_MS, request, [])).filter(
    (source) => source.playlistId === playlistId && numericId(source),
  );
  const qualities = new Map(sources.map((source) => [numericId(source)!, source.quality]));
  const ids = [...(qualities.has(movie.streamId) ? [] : [movie.streamId]), ...qualities.keys()];
  if (ids.length < 2) return [];
  return ids.map((streamId) => {
    const label = services.versionLabels.measuredMovieQuality(streamId) ?? qualities.get(streamId) ?? '';
    return {
      streamId,
      quality: label || 'SD',
      label,
      rank: 0,
      isBackup: false,
      containerExtension: (streamId === movie.streamId && movie.containerExtension) || 'mp4',
      qualityKnown: label !== '',
    };
  });
}
