import type { VodLaunch } from '#features/player';
import type { LaunchFailure, LaunchRequest, TitleRequest } from '../launch_request.ts';
import { chooseEpisode, chooseResumedEpisode } from './episode_choice.ts';
import { EpisodePlayback, episodeStream } from './episode_launch.ts';
import { filmToPrefetch, prepareFilm, prepareFilmResume } from './film_launch.ts';
import type { LaunchContext } from './launch_parts.ts';
import { requestElsewhere } from './version_request.ts';
import { isEpisodeEntry, type WatchTargetResolver } from './watch_target_resolver.ts';

/** Turns a request into what the player page is opened with. */
export async function prepareLaunch(
  context: LaunchContext,
  resolver: WatchTargetResolver,
  request: LaunchRequest,
  // On the page of a series the viewer has chosen a season, so the player stops at its end.
  crossesSeasons = request.kind === 'resume',
): Promise<VodLaunch | LaunchFailure> {
  const launchOf = (chosen: Awaited<ReturnType<typeof chooseEpisode>>, startPositionMs?: number) => {
    if (typeof chosen === 'string') return chosen;
    return new EpisodePlayback(context, chosen, crossesSeasons).prepare(startPositionMs);
  };
  switch (request.kind) {
    case 'film':
      return prepareFilm(context, request);
    case 'episode':
      return launchOf(await chooseEpisode(context, request), request.startPositionMs);
    case 'address': {
      const { streamUrl, item } = request;
      const { title, posterUrl, backdropUrl, overview: plot, year, rating, genres, tmdbId } = item;
      return { kind: 'film', streamUrl, title, posterUrl, backdropUrl, plot, year, rating, genres, tmdbId };
    }
    case 'resume': {
      const { entry } = request;
      if (entry.elsewhere) {
        const played = requestElsewhere(context.services, entry, entry.elsewhere);
        return played ? prepareLaunch(context, resolver, played, crossesSeasons) : 'gone';
      }
      return isEpisodeEntry(entry)
        ? launchOf(await chooseResumedEpisode(context, resolver, entry))
        : prepareFilmResume(context, resolver, entry);
    }
  }
}

/** The stream whose address the launch would need; null when it would play a download, or nothing. */
export async function streamToPrefetch(context: LaunchContext, request: TitleRequest) {
  if (request.kind === 'film') return filmToPrefetch(context, request);
  const chosen = await chooseEpisode(context, request);
  if (typeof chosen === 'string' || chosen.download) return null;
  return episodeStream(chosen.versions.playlistId, chosen.episode);
}
