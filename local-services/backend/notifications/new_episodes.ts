import { integerOf } from '../../unknown.ts';
import { profileOf } from '../calls.ts';
import { type ExplorerParts, filmsFor } from '../explorer/title_view.ts';
import { rowsOf } from '../film_data/film_records.ts';
import { findPlaylist } from '../playlists.ts';
import { bodyOf, done, routes } from '../routes.ts';
import type { Notifier } from './notifier.ts';

/** A device checks this many series at a time. */
const MOST_REPORTED = 12;

/** Announces the episodes that devices find at the provider, each once however many devices report it. */
export const newEpisodeRoutes = (parts: ExplorerParts & { notifier: Notifier }) =>
  routes().post('/playlists/:id/new-episodes', async (context) => {
    const { household } = context.var;
    const playlist = findPlaylist(household, context.req.param('id'));
    const record = `playlist/${playlist.id}/announced-episodes`;
    for (const item of rowsOf((await bodyOf(context)).items).slice(0, MOST_REPORTED)) {
      const [tmdbId, season, episode] = [item.tmdbId, item.season, item.episode].map(integerOf);
      if (!tmdbId || !season || !episode) continue;
      const series = await filmsFor(context, parts).details({ kind: 'tv', tmdbId });
      const code = `S${season} E${episode}`;
      const announced = household.get<Record<string, string>>(record) ?? {};
      if (!series || announced[tmdbId] === code) continue;
      await household.put(record, { ...announced, [tmdbId]: code });
      const { title } = series;
      await parts.notifier.notify(household, {
        type: 'EPISODE_AVAILABLE',
        choice: 'pushContentAlerts',
        title,
        message: ({ newEpisode }) => newEpisode(code),
        deepLink: {
          screen: 'media_detail',
          params: { itemId: `tmdb_lookup_${tmdbId}`, title, type: 'series' },
        },
        profileId: profileOf(context).id,
      });
    }
    return done(context);
  });
