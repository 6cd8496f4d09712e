import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { profileListOf, type SignedIn } from '../calls.ts';
import { withoutLostDemo } from '../demo/invented_titles.ts';
import { type ExplorerParts, filmsFor } from '../explorer/title_view.ts';
import { allFound, type FilmData, optional } from '../film_data/film_database.ts';
import type { Details, Summary } from '../film_data/film_records.ts';
import { releaseDelaysOf } from '../monitoring/content_speed.ts';
import { playlistFor } from '../playlists.ts';
import { type CalendarEvent, localDay, midnightOf } from './calendar_event.ts';
import { type Reminder, remindersOf } from './reminders.ts';

/** Each favourite costs a request to the film database, so only the latest are followed. */
const MOST_FAVOURITES = 40;

type Parts = ExplorerParts & { demoAddress: string };

const knownTo =
  ({ var: { household } }: Context<SignedIn>, { demoAddress }: Parts) =>
  <Row extends { tmdbId?: number }>(rows: readonly Row[]) =>
    withoutLostDemo(rows, household, demoAddress);

/** The TMDB ids in a list of favourites. */
function favouritesOf<Row extends { tmdbId?: number }>(
  context: Context<SignedIn>,
  parts: Parts,
  table: string,
  isMeant: (row: Row) => boolean = () => true,
) {
  return knownTo(
    context,
    parts,
  )(profileListOf<Row>(context, table).rows)
    .filter(isMeant)
    .flatMap(({ tmdbId }) => tmdbId ?? []);
}

/** How the ids of all events begin that the calling profile's reminders and favourites can have. */
export function followedBy(context: Context<SignedIn>, parts: Parts) {
  const startsOf = (start: string, table: string) =>
    favouritesOf(context, parts, table).map((tmdbId) => `${start}-${tmdbId}`);
  return [
    ...remindersOf(context).rows.map(({ id }) => id),
    ...startsOf('film', 'favorite_movies'),
    ...startsOf('episode', 'favorite_series'),
    ...startsOf('star', 'favorite_stars'),
  ];
}

const lookUp = <Found>(ids: readonly number[], find: (id: number) => Promise<Found | undefined>) =>
  allFound(ids.slice(0, MOST_FAVOURITES).map(find));

/** The next episode of each favourite series. */
export async function nextEpisodesOf(context: Context<SignedIn>, parts: Parts): Promise<CalendarEvent[]> {
  const films = filmsFor(context, parts);
  const favourites = favouritesOf(context, parts, 'favorite_series');
  const series = await lookUp(favourites, (tmdbId) => films.details({ kind: 'tv', tmdbId }));
  return series.flatMap(describeNextEpisode);
}

/**
 * The calling profile's reminders, its favourite films that are still to come, and what is to come of its favourite
 * series and actors. Reminders are listed even while the film database does not answer.
 */
export async function titleEventsOf(context: Context<SignedIn>, parts: Parts): Promise<CalendarEvent[]> {
  const films = filmsFor(context, parts);
  const playlistId = playlistFor(context)?.id;
  const delays = playlistId ? Object.values(releaseDelaysOf(context.var.household, playlistId)) : [];
  /** A film that came out later may still be on its way to the playlist: see `expectFilms`. */
  const firstDay = localDay(-Math.max(0, ...delays.map((days) => days ?? 0)));
  const reminded = knownTo(context, parts)(remindersOf(context).rows);
  /** Most favourites came out long ago, and their date is stored. */
  const mayCome = ({ tmdbId, release_date: date }: Api.FavouriteTitle) =>
    (!date || date >= firstDay.slice(0, date.length)) &&
    !reminded.some((reminder) => reminder.mediaType === 'movie' && reminder.tmdbId === tmdbId);
  const [reminders, favouriteFilms, episodes, actors] = await Promise.all([
    Promise.all(reminded.map((reminder) => describeReminder(reminder, films, playlistId))),
    lookUp(favouritesOf(context, parts, 'favorite_movies', mayCome), (tmdbId) =>
      films.details({ kind: 'movie', tmdbId }),
    ),
    nextEpisodesOf(context, parts),
    lookUp(favouritesOf(context, parts, 'favorite_stars'), (id) => films.person(id)),
  ]);
  const releases = favouriteFilms
    .filter(({ date = '' }) => date >= firstDay)
    .map(
      (film): CalendarEvent => ({
        id: `film-${film.tmdbId}`,
        eventType: 'MOVIE_RELEASE',
        ...describeTitle(film, film.date!, {}),
      }),
    );
  const appearances = actors.flatMap(({ id, name, credits }) =>
    credits
      .filter(({ date = '' }) => date >= firstDay)
      .map(
        (credit): CalendarEvent => ({
          id: `star-${id}-${credit.kind}-${credit.tmdbId}`,
          eventType: 'STAR_APPEARANCE',
          ...describeTitle(credit, credit.date!, {
            starName: name,
            actorName: name,
            actorTmdbId: id,
            character: credit.character,
          }),
        }),
      ),
  );
  return [...reminders, ...releases, ...episodes, ...appearances];
}

function describeNextEpisode(series: Details): CalendarEvent[] {
  if (!series.nextEpisode) return [];
  const { date, seasonNumber, episodeNumber } = series.nextEpisode;
  const about = describeTitle(series, date, { seriesName: series.title, seasonNumber, episodeNumber });
  return [
    {
      id: `episode-${series.tmdbId}-${seasonNumber}-${episodeNumber}`,
      eventType: 'SERIES_EPISODE',
      ...about,
    },
  ];
}

async function describeReminder(
  { id, tmdbId, mediaType, title, poster, found, createdAt, ...reminder }: Reminder,
  films: FilmData,
  playlistId: string | undefined,
): Promise<CalendarEvent> {
  const kind = mediaType === 'series' ? 'tv' : 'movie';
  const arrivedOn = found && localDay(0, new Date(found.at));
  // Once its day is over, a title that has arrived shows no more than its name and poster.
  const isOver = arrivedOn !== undefined && arrivedOn < localDay();
  const known = isOver ? undefined : await optional(films.details({ kind, tmdbId }));
  const releaseDate = known?.date ?? reminder.releaseDate;
  const day = arrivedOn ?? releaseDate ?? localDay(0, new Date(createdAt));
  return {
    id,
    eventType: mediaType === 'series' ? 'SERIES_EPISODE' : 'MOVIE_RELEASE',
    title,
    description: known?.overview,
    eventDate: midnightOf(day),
    tmdbId: String(tmdbId),
    hasNotified: found !== undefined,
    // A stream id means nothing in another playlist.
    ...(found &&
      found.playlistId === playlistId && {
        availability: { status: 'MATCHED', source: found.playlistName, streamId: found.streamId },
      }),
    metadata: {
      source: 'reminder',
      posterUrl: poster,
      posterPath: known?.posterPath,
      backdropPath: known?.backdropPath,
      originalReleaseDate: releaseDate,
    },
  };
}

function describeTitle(title: Summary, day: string, more: object) {
  const { posterPath, backdropPath, kind } = title;
  return {
    title: title.title,
    description: title.overview,
    eventDate: midnightOf(day),
    tmdbId: String(title.tmdbId),
    metadata: { source: 'favorite', posterPath, backdropPath, contentType: kind, ...more },
  };
}
