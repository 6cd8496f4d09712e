import type { Context } from 'hono';
import { integerOf, trimmedTextOf } from '../../unknown.ts';
import { profileOf, type SignedIn } from '../calls.ts';
import { type ExplorerParts, filmsFor } from '../explorer/title_view.ts';
import { rowsOf } from '../film_data/film_records.ts';
import { findPlaylist, type Playlist } from '../playlists.ts';
import { bodyOf, done, routes } from '../routes.ts';
import type { Notifier } from './notifier.ts';

type Row = ReturnType<typeof rowsOf>[number];

/**
 * Announces the episodes that devices find at the provider, to each profile once however many devices report them.
 */
export function newEpisodeRoutes(parts: ExplorerParts & { notifier: Notifier }) {
  /** Without film data a series has the name that the device found in the playlist. */
  async function identify(context: Context<SignedIn>, playlist: Playlist, item: Row) {
    const [tmdbId, seriesId] = [integerOf(item.tmdbId), integerOf(item.seriesId)];
    if (parts.hasFilmData(playlist)) {
      const title =
        tmdbId && (await filmsFor(context, parts, playlist).details({ kind: 'tv', tmdbId }))?.title;
      return title ? { key: `${tmdbId}`, title, link: { itemId: `tmdb_lookup_${tmdbId}` } } : undefined;
    }
    const title = trimmedTextOf(item.title);
    const itemId = `listed_tv_${seriesId}`;
    const link = { itemId, playlistId: playlist.id, streamId: `${seriesId}` };
    return title && seriesId ? { key: itemId, title, link } : undefined;
  }

  return routes().post('/playlists/:id/new-episodes', async (context) => {
    const { household } = context.var;
    const playlist = findPlaylist(household, context.req.param('id'));
    const formerRecord = `playlist/${playlist.id}/announced-episodes`;
    const { id: profileId } = profileOf(context);
    const record = `${formerRecord}/${profileId}`;
    for (const item of rowsOf((await bodyOf(context)).items)) {
      const [season, episode] = [item.season, item.episode].map(integerOf);
      if (!season || !episode) continue;
      const series = await identify(context, playlist, item);
      const code = `S${season} E${episode}`;
      // Earlier versions told the whole household once.
      const announced =
        household.get<Record<string, string>>(record) ??
        household.get<Record<string, string>>(formerRecord) ??
        {};
      if (!series || announced[series.key] === code) continue;
      const { title } = series;
      // Written together: an episode that could not be announced is reported again.
      await Promise.all([
        household.put(record, { ...announced, [series.key]: code }),
        parts.notifier.notify(household, {
          type: 'EPISODE_AVAILABLE',
          choice: 'pushContentAlerts',
          title,
          message: ({ newEpisode }) => newEpisode(code),
          deepLink: {
            screen: 'media_detail',
            params: { ...series.link, title, type: 'series' },
          },
          profileId,
        }),
      ]);
    }
    return done(context);
  });
}
