import { integerOf, textOf } from '../../unknown.ts';
import { profileOf } from '../calls.ts';
import { rowsOf } from '../film_data/film_records.ts';
import { findPlaylist, needPlaylistFor, playlistFor } from '../playlists.ts';
import { Refused } from '../refused.ts';
import { answer, bodyOf, done, routes } from '../routes.ts';
import { idOf, kindOf } from './item_routes.ts';
import type { ExplorerParts } from './title_view.ts';

const MOST_REPORTED = 500;

export function matchingRoutes({ matchings }: ExplorerParts) {
  return routes()
    .get('/explorer/matching-progress', (context) => {
      const playlist = needPlaylistFor(context);
      const { run } = matchings.of(playlist);
      if (!run) throw new Refused(404, 'No matching has started');
      const { status, startedAt, endedAt } = run;
      const matched = run.titles.size;
      const total =
        status === 'COMPLETED' ? matched : Math.max(matched, playlist.movieCount + playlist.seriesCount);
      const percentage =
        status === 'COMPLETED' ? 100 : Math.min(99, Math.floor((100 * matched) / (total || 1)));
      return answer(context, {
        status,
        progress: { total, matched, percentage },
        startedAt: new Date(startedAt).toISOString(),
        ...(endedAt && {
          completedAt: new Date(endedAt).toISOString(),
          duration: endedAt - startedAt,
          matchedCount: matched,
        }),
        ...(status === 'FAILED' && { error: 'The provider does not answer' }),
      });
    })
    .post('/explorer/refresh-matches', (context) => {
      const playlist = playlistFor(context);
      if (playlist) matchings.of(playlist).markOutdated();
      return done(context);
    })
    .post('/explorer/client-matches', async (context) => {
      const body = await bodyOf(context);
      const matching = matchings.of(findPlaylist(context.var.household, textOf(body.playlistId)));
      for (const item of rowsOf(body.items).slice(0, MOST_REPORTED)) {
        const [kind, tmdbId] = [kindOf(item.type), integerOf(item.tmdbId)];
        // A title that was available here is reported without a stream id, which must not undo its match.
        if (kind && tmdbId && (item.streamId || item.serverAvailable !== true))
          matching.report(profileOf(context).id, { kind, tmdbId }, idOf(item.streamId));
      }
      return done(context);
    });
}
