import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { localDay } from '../calendar/calendar_event.ts';
import { nextEpisodesOf } from '../calendar/title_events.ts';
import type { SignedIn } from '../calls.ts';
import type { ExplorerParts } from '../explorer/title_view.ts';
import { optional } from '../film_data/film_database.ts';
import { openSportsView, type SportsParts } from './sports_view.ts';

const TONIGHT_HOURS = 8;

/**
 * Adds `liveHero` and `tonight` to the home's feed. Only a followed match takes the place of the home's hero.
 */
export const sportsFeedPart =
  (parts: SportsParts & ExplorerParts) =>
  async (context: Context<SignedIn>): Promise<Partial<Api.Feed>> => {
    const view = openSportsView(context, parts);
    if (!view.playlist) return { tonightEmptyReason: 'no_playlist' };
    const onAir = view.onAir(TONIGHT_HOURS);
    const hero = onAir.find((fixture) => fixture.startsAt <= view.now && view.followedBy(fixture).length > 0);
    const matches = onAir
      .filter((fixture) => fixture !== hero)
      .map(view.event)
      .map((event) => ({ kind: 'live_event' as const, id: event.id, startsAt: event.startsAt, event }));
    return {
      liveHero: hero && {
        reason: 'followed',
        event: view.event(hero),
        keepUntil: new Date(hero.endsAt).toISOString(),
      },
      tonight: [...matches, ...(await todaysEpisodes(context, parts))],
    };
  };

/** The episodes of favourite series that air today. Nothing says that a provider has them yet. */
async function todaysEpisodes(context: Context<SignedIn>, parts: SportsParts & ExplorerParts) {
  const episodes = (await optional(nextEpisodesOf(context, parts))) ?? [];
  return episodes
    .filter(({ eventDate }) => eventDate.startsWith(localDay()))
    .map(({ id, tmdbId, metadata }) => ({
      ...metadata,
      kind: 'episode' as const,
      id,
      tmdbId: Number(tmdbId),
      isAvailableInPlaylist: false,
    }));
}
