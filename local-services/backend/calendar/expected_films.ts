import type { Context } from 'hono';
import { DAY_MS } from '../../durations.ts';
import type { SignedIn } from '../calls.ts';
import { type ExplorerParts, filmsFor } from '../explorer/title_view.ts';
import { optional } from '../film_data/film_database.ts';
import { releaseDelaysOf } from '../monitoring/content_speed.ts';
import { playlistFor } from '../playlists.ts';
import { type CalendarEvent, midnightOf } from './calendar_event.ts';

/** Each film costs a request to the film database. */
const MOST_FILMS = 60;

/**
 * Moves films from their release to the day on which the active playlist should have them, counted with
 * the delays that were measured for it. Where these or the kind of release are unknown, the film stays
 * on the day of its release.
 */
export async function expectFilms(
  context: Context<SignedIn>,
  parts: ExplorerParts,
  events: CalendarEvent[],
): Promise<CalendarEvent[]> {
  const playlist = playlistFor(context);
  const delays = playlist && releaseDelaysOf(context.var.household, playlist.id);
  if (!delays) return events;
  const films = filmsFor(context, parts);
  const awaited = new Set(events.filter(isAwaitedFilm).slice(0, MOST_FILMS));
  return Promise.all(
    events.map(async (event) => {
      if (!awaited.has(event)) return event;
      const film = await optional(films.details({ kind: 'movie', tmdbId: Number(event.tmdbId) }));
      const delayDays = film?.releasedIn && delays[film.releasedIn];
      if (!film?.date || delayDays === undefined) return event;
      const expected = new Date(Date.parse(film.date) + delayDays * DAY_MS);
      return {
        ...event,
        eventDate: midnightOf(expected.toISOString().slice(0, 10)),
        metadata: {
          ...event.metadata,
          originalReleaseDate: film.date,
          delaySource: film.releasedIn,
          delayDays,
        },
      };
    }),
  );
}

const isAwaitedFilm = ({ eventType, hasNotified, metadata }: CalendarEvent) =>
  (eventType === 'MOVIE_RELEASE' && !hasNotified) ||
  (eventType === 'STAR_APPEARANCE' && metadata.contentType === 'movie');
