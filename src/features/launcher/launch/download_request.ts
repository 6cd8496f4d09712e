import { numericId, type WantedFile } from '#core/titles.ts';
import { type FilmDetail, genresOf, itemYear, nameOfTitle, ratingOfTitle } from '#features/catalogue';
import type { DownloadRequest } from '#features/downloads';
import type { EpisodeItem, SeriesDetail } from '#provider/catalogue/series_detail.ts';
import type { EpisodeRequest, FilmRequest } from '../launch_request.ts';
import { seriesIdIn } from './episode_choice.ts';
import { episodeStream } from './episode_launch.ts';
import { chooseFilm, filmStream, findReplacement, withPresentId } from './film_launch.ts';
import type { LaunchContext } from './launch_parts.ts';

export async function buildFilmDownloadRequest(context: LaunchContext, request: FilmRequest) {
  const chosen = await withPresentId(context, await chooseFilm(context, request));
  if (!chosen) return null;
  const film = chosen.isFoundAgain ? chosen.film : request.film;
  const download = await filmDownload(context, { ...request, film }, chosen);
  if (download) return download;
  const found = await findReplacement(context, chosen);
  return found && filmDownload(context, { ...request, film: found.film }, found);
}

/** The download is filed under the film's own id, whichever version is fetched. */
async function filmDownload(
  context: LaunchContext,
  { film, detail }: FilmRequest,
  chosen: Awaited<ReturnType<typeof chooseFilm>>,
): Promise<DownloadRequest | null> {
  const file = await fileOf(context, filmStream(context, chosen, detail));
  if (!file) return null;
  return {
    ...file,
    kind: 'movie',
    contentId: film.id,
    tmdbId: film.tmdbId ?? detail?.tmdbId,
    year: itemYear(film),
    title: nameOfTitle(film) || detail?.name || '',
    versionName: context.services.films.keptNumber(context.catalogueId(chosen.item) ?? 0)?.name,
    posterUrl: detail?.posterUrl ?? film.posterUrl,
    backdropUrl: detail?.backdropUrl ?? film.backdropUrl,
    qualityLabel: chosen.film.versions.find(
      ({ id, qualityKnown }) => qualityKnown && id === numericId(chosen.item),
    )?.quality,
    metadata: metadataOf(detail, ratingOfTitle(film, detail, context.services.films.items)),
  };
}

export async function buildEpisodeDownloadRequest(
  context: LaunchContext,
  { series, episode, detail, detailOf, version }: EpisodeRequest & { episode: EpisodeItem },
): Promise<DownloadRequest | null> {
  const contentId = numericId(episode);
  if (contentId === null) return null;
  const file = await fileOf(context, episodeStream(context.playlistId, episode));
  const seriesId = seriesIdIn(series, detailOf ?? version);
  return (
    file && {
      ...file,
      kind: 'episode',
      contentId,
      tmdbId: series.tmdbId,
      year: itemYear(series),
      seriesId,
      versionName: context.services.series.keptNumber(seriesId)?.name,
      seasonNumber: episode.season,
      episodeNumber: episode.episodeNum,
      title: [series.name, `S${episode.season}E${episode.episodeNum}`, episode.title]
        .filter(Boolean)
        .join(' · '),
      posterUrl: episode.movieImage ?? series.posterUrl,
      backdropUrl: episode.movieImage ?? series.backdropUrl,
      metadata: metadataOf(detail, ratingOfTitle(series, detail, context.services.series.items)),
    }
  );
}

async function fileOf({ locator }: LaunchContext, stream: WantedFile) {
  const streamUrl = await locator.probableAddressOf(stream);
  if (!streamUrl) return null;
  // The provider may be known to serve the file under another extension.
  const probed = /\.(mkv|mp4|ts|avi)(?:[?#]|$)/i.exec(streamUrl)?.[1]?.toLowerCase();
  return { streamUrl, stream, containerExtension: probed ?? stream.containerExtension };
}

const metadataOf = (detail: FilmDetail | SeriesDetail | null | undefined, rating: number | null) =>
  detail
    ? {
        overview: detail.plot,
        rating,
        genres: genresOf(detail),
        cast: detail.tmdbCast,
        xray: detail.xray,
      }
    : undefined;
