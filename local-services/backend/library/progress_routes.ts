import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import { integerOf, listOf, oneOf, recordOf, textOf } from '../../unknown.ts';
import { missing, profileListOf, profileOf, type SignedIn } from '../calls.ts';
import type { BackendParts } from '../parts.ts';
import { streamOwner } from '../playlists.ts';
import { answer, bodyOf, done, routes } from '../routes.ts';
import { readAbout } from './mark_routes.ts';
import {
  isCaughtUp,
  ProgressRecords,
  type StoredCaughtUp,
  type StoredProgress,
  type StoredRow,
} from './progress_records.ts';
import { publisher } from './publisher.ts';

/** A film counts as watched from this fraction on. */
const SEEN = 0.92;

/** How far a profile has watched its films and episodes, and what it sees next. */
export function progressRoutes({ realtime }: BackendParts) {
  const publish = publisher(realtime, 'watch_progress');
  const recordsOf = (context: Context<SignedIn>) =>
    new ProgressRecords(context.var.household, profileOf(context).id);
  const ofActivePlaylist = (context: Context<SignedIn>) => {
    const owner = streamOwner(context);
    return recordsOf(context)
      .all()
      .filter((row) => row.playlist_id === owner);
  };

  async function put(context: Context<SignedIn>, row: StoredRow, old: StoredRow | undefined) {
    await recordsOf(context).put(row);
    publish(context, row, old);
  }

  async function drop(context: Context<SignedIn>, isMeant: (row: StoredRow) => boolean) {
    const records = recordsOf(context);
    const dropped = records.all().filter(isMeant);
    await records.remove(dropped);
    for (const row of dropped) publish(context, null, row);
    return done(context);
  }

  return routes()
    .get('/watch-progress', (context) => answer(context, { items: ofActivePlaylist(context) }))
    .put('/watch-progress', async (context) => {
      const body = await bodyOf(context);
      const progress = readProgress(body, textOf(body.playlistId) ?? streamOwner(context));
      const records = recordsOf(context);
      await put(context, progress, records.find(progress));
      const isSeen = progress.position_ms >= progress.duration_ms * SEEN;
      if (progress.media_type !== 'episode' || !isSeen) return answer(context, {});
      const next = readNextEpisode(progress, listOf(body.upcomingEpisodes));
      if (next) {
        if (records.find(next)) return answer(context, {});
        await put(context, next, undefined);
        return answer(context, { nextEpisodeInserted: next });
      }
      if (listOf(body.upcomingEpisodes).length === 0) return answer(context, {});
      const caughtUp = describeCaughtUp(progress);
      const old = records.all().find(
        (row) =>
          isCaughtUp(row) &&
          row.playlist_id === caughtUp.playlist_id &&
          // Each version of a series has an id of its own.
          (row.series_id === caughtUp.series_id ||
            (row.tmdb_id && caughtUp.tmdb_id
              ? row.tmdb_id === caughtUp.tmdb_id
              : row.series_name === caughtUp.series_name)),
      );
      await Promise.all([put(context, caughtUp, old), records.remove(old ? [old] : [])]);
      return answer(context, { caughtUpInserted: caughtUp });
    })
    .delete('/watch-progress', async (context) => {
      await profileListOf(context, 'recent-channels').put([]);
      return drop(context, () => true);
    })
    .delete('/watch-progress/caught-up/:event', (context) =>
      drop(context, (row) => isCaughtUp(row) && row.event_id === context.req.param('event')),
    )
    .get('/watch-progress/series/:series', (context) => {
      const seriesId = Number(context.req.param('series'));
      const isEpisode = (row: StoredRow): row is StoredProgress =>
        !isCaughtUp(row) && row.series_id === seriesId && row.media_type === 'episode';
      return answer(context, ofActivePlaylist(context).filter(isEpisode));
    })
    .delete('/watch-progress/:stream/:type', (context) => {
      const owner = streamOwner(context);
      const { stream, type } = context.req.param();
      return drop(
        context,
        (row) =>
          !isCaughtUp(row) &&
          row.playlist_id === owner &&
          row.stream_id === Number(stream) &&
          row.media_type === type,
      );
    });
}

function readProgress(body: Record<string, unknown>, playlistId: string): StoredProgress {
  const { year: _, ...about } = readAbout(body);
  return {
    playlist_id: playlistId,
    stream_id: integerOf(body.streamId) ?? missing('streamId'),
    media_type: oneOf(['movie', 'episode'] as const, body.mediaType) ?? missing('mediaType'),
    ...about,
    subtitle: textOf(body.subtitle),
    position_ms: integerOf(body.positionMs) ?? missing('positionMs'),
    duration_ms: integerOf(body.durationMs) ?? missing('durationMs'),
    series_id: integerOf(body.seriesId),
    season_number: integerOf(body.seasonNumber),
    episode_number: integerOf(body.episodeNumber),
    container_extension: textOf(body.containerExtension),
    category_id: textOf(body.categoryId),
    updated_at: new Date().toISOString(),
  };
}

/** Returns the episode that follows the one just finished. */
function readNextEpisode(seen: StoredProgress, upcoming: unknown[]): StoredProgress | null {
  const episodes = upcoming.map(recordOf);
  const next = episodes[episodes.findIndex(({ id }) => id === seen.stream_id) + 1];
  const streamId = integerOf(next?.id);
  if (!next || streamId === undefined) return null;
  return {
    ...seen,
    subtitle: undefined,
    stream_id: streamId,
    position_ms: 0,
    season_number: integerOf(next.season),
    episode_number: integerOf(next.episode),
    container_extension: textOf(next.ext),
    updated_at: rightAfter(seen),
  };
}

function describeCaughtUp(seen: StoredProgress): StoredCaughtUp {
  const { playlist_id, series_id, tmdb_id, poster_url, backdrop_url } = seen;
  const about = { playlist_id, series_id, tmdb_id, poster_url, backdrop_url, updated_at: rightAfter(seen) };
  return { kind: 'caught_up', event_id: randomUUID(), series_name: seen.title, ...about };
}

/** What comes next is listed before what was seen. */
const rightAfter = (seen: StoredProgress) => new Date(Date.parse(seen.updated_at) + 1).toISOString();
