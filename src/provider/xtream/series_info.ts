/*
 * Turns the answer about one series into the detail that the catalogue shows. The facts of the
 * series come from `info`, the seasons from their own list, and the episodes are grouped by
 * `episodesBySeason`, which calls `readEpisode` for the rows. Values that cannot be read become
 * null, 0 or an empty text, so a poor answer still gives a detail.
 */
import { objectsOf, type Row, realOf, rowOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import { parseDurationText } from '#text/durations.ts';
import { readTmdbId } from '#text/row_values.ts';
import { areSeasonsNamed } from '#text/season_rows.ts';
import { describedOf, durationOf, firstTextOf } from '../catalogue/row_facts.ts';
import { episodesBySeason, type SeriesDetail } from '../catalogue/series_detail.ts';

/**
 * Parses a "get_series_info" response. M3U catalogues store their series in this form
 * too. Null for an empty one.
 */
export function parseXtreamSeriesInfo(answer: Row | null): SeriesDetail | null {
  // One key is enough to pass, so a detail may still have nothing but nulls and empty lists.
  if (!answer || Object.keys(answer).length === 0) return null;
  // A server that knows nothing says [].
  const info = rowOf(answer.info);
  // The first key with a usable text wins: with `releasedate` empty and `release_date`
  // "2020-01-02", the latter is taken.
  const text = (...keys: string[]) => keys.map((key) => describedOf(info[key])).find(Boolean) ?? null;
  return {
    seasons: objectsOf(answer.seasons).map((season) => ({
      seasonNumber: wholeNumberOf(season.season_number) ?? 0,
      name: textOf(season.name),
      episodeCount: wholeNumberOf(season.episode_count) ?? 0,
    })),
    episodesBySeason: episodesBySeason(answer.episodes, text('name') ?? '', readEpisode),
    ...(areSeasonsNamed(answer.episodes) && { areSeasonsNamed: true }),
    name: text('name'),
    cover: text('cover'),
    plot: text('plot'),
    backdropUrl: firstTextOf(info.backdrop_path) ?? text('backdrop_path'),
    cast: text('cast'),
    tmdbCast: null,
    director: text('director'),
    genre: text('genre'),
    releaseDate: text('releasedate', 'release_date', 'releaseDate'),
    rating: realOf(info.rating),
    tmdbId: readTmdbId(info),
    logoUrl: null,
    trailerUrl: null,
    xray: null,
    durationSecs: parseDurationText(textOf(info.episode_run_time)) || null,
  };
}

/**
 * Leaves out the season, which `episodesBySeason` has to add from the way the episodes are filed.
 */
function readEpisode(episode: Row) {
  const info = rowOf(episode.info);
  const video = rowOf(info.video);
  // `||` also replaces an empty text, so an empty extension becomes "mp4", which the address of
  // the episode needs.
  return {
    episodeNum: wholeNumberOf(episode.episode_num) ?? 0,
    title: textOf(episode.title) ?? '',
    containerExtension: textOf(episode.container_extension) || 'mp4',
    plot: describedOf(info.plot),
    duration: durationOf(info.duration),
    releaseDate: textOf(info.releasedate) || textOf(info.release_date),
    rating: realOf(info.rating),
    movieImage: textOf(info.movie_image),
    videoWidth: wholeNumberOf(video.width),
    videoHeight: wholeNumberOf(video.height),
  };
}
