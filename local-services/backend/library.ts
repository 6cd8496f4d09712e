/*
 * Serves the calls with which a profile keeps its favourite channels, films, series, teams and
 * stars, its bookmarks and its watch progress. Handlers turn the body into a row and hand it to
 * `putFirst`, or select rows for `drop`; both rewrite the whole list first and publish the change
 * afterwards. Teams are appended to their list directly. Bookmarks and progress carry the id of
 * their playlist and are listed for the one that `streamOwner` returns. Progress that finishes an
 * episode can add a second row: the next episode, or a tile that says the series is caught up.
 */
import { randomUUID } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { storedKey } from '#text/channels/stored_key.ts';
import { integerOf, listOf, numberOf, oneOf, recordOf, textOf, trimmedTextOf } from '../unknown.ts';
import { answer, bodyOf, missing, profileListOf, type SignedIn } from './calls.ts';
import type { BackendParts } from './parts.ts';
import { streamOwner } from './playlists.ts';
import { Refused } from './refused.ts';

/** A stream id is meaningful only together with its playlist. */
interface StreamRow {
  playlist_id: string;
  /**
   * Stream 5 as a movie and stream 5 as an episode are two different rows, so all three fields are
   * compared together.
   */
  stream_id: number;
  media_type: string;
}
interface Progress extends StreamRow {
  title: string;
  subtitle: string | undefined;
  poster_url: string | undefined;
  backdrop_url: string | undefined;
  tmdb_id: number | undefined;
  position_ms: number;
  duration_ms: number;
  /**
   * The call for the episodes of one series selects by this id. It is copied to the next episode
   * and to the caught-up tile.
   */
  series_id: number | undefined;
  season_number: number | undefined;
  episode_number: number | undefined;
  container_extension: string | undefined;
  category_id: string | undefined;
  updated_at: string;
}
/** The tile of a series whose last episode was seen. */
interface CaughtUp {
  kind: 'caught_up';
  /**
   * The handle for removing the tile, which has no stream id or media type by which it could be
   * addressed.
   */
  event_id: string;
  playlist_id: string;
  series_id: number | undefined;
  tmdb_id: number | undefined;
  /**
   * Comes from the `title` of the finished episode's progress.
   */
  series_name: string;
  updated_at: string;
}
interface FavouriteTeam {
  id: string;
  teamName: string;
  /**
   * When present, it takes the place of the name in the check for duplicate teams.
   */
  externalId: string | undefined;
}
interface FavouriteTitle {
  id: string;
  tmdbId: number;
  title: string;
}

/** A film counts as watched from this fraction on. */
const SEEN = 0.92;
/**
 * Applies to each list by itself. Lists with the newest row first are cut at their end, the teams
 * at their front, so in both the oldest entry goes.
 */
const KEPT_ROWS = 2000;

/** A profile's favourites, bookmarks and progress. Each change is published to the account's other devices. */
export function libraryRoutes({ realtime }: BackendParts) {
  // The type follows from which rows are given: a record alone is an INSERT, a record with an old
  // one an UPDATE, and null a DELETE. Spreading null or undefined adds nothing, so a side that is
  // missing is left out of the message altogether.
  const tell = (context: Context<SignedIn>, table: string, record: object | null, oldRecord?: object) =>
    realtime.publish({
      table,
      type: record ? (oldRecord ? 'UPDATE' : 'INSERT') : 'DELETE',
      accountId: context.var.household.accountId,
      ...(record && { record }),
      ...(oldRecord && { oldRecord }),
    });

  /** Puts the row first, and removes the one that `isSame` matches. */
  async function putFirst<Row extends object>(
    context: Context<SignedIn>,
    table: string,
    row: Row,
    isSame: (row: Row) => boolean,
  ) {
    // `old` is the very object from `shelf.rows`, so the filter by identity takes out that one
    // row. Without a match `old` is undefined, all rows stay, and the change is published as an
    // INSERT.
    const shelf = profileListOf<Row>(context, table);
    const old = shelf.rows.find(isSame);
    await shelf.put([row, ...shelf.rows.filter((each) => each !== old)].slice(0, KEPT_ROWS));
    // Comes after the awaited write, so a write that fails is not announced.
    tell(context, table, row, old);
  }

  // Removes the rows that `isMeant` matches and publishes a DELETE for each. When nothing matches,
  // the list is written back with the same rows and the call still succeeds.
  async function drop<Row extends object>(
    context: Context<SignedIn>,
    table: string,
    isMeant: (row: Row) => boolean,
  ) {
    const shelf = profileListOf<Row>(context, table);
    const dropped = shelf.rows.filter(isMeant);
    await shelf.put(shelf.rows.filter((row) => !dropped.includes(row)));
    for (const row of dropped) tell(context, table, null, row);
    return answer(context);
  }

  // Builds the test for the stream named in the path. Path parameters are text while stored ids
  // are numbers, hence the conversion. Text that is no number becomes NaN, which equals nothing,
  // so no row is matched.
  const streamAsked = (context: Context<SignedIn>) => {
    const owner = streamOwner(context);
    const { stream, type } = context.req.param() as { stream: string; type: string };
    return (row: Partial<StreamRow>) =>
      row.playlist_id === owner && row.stream_id === Number(stream) && row.media_type === type;
  };
  // Rows of other playlists stay stored and are only left out of the answer.
  const ofActivePlaylist = <Row extends { playlist_id: string }>(
    context: Context<SignedIn>,
    table: string,
  ) => {
    const owner = streamOwner(context);
    return profileListOf<Row>(context, table).rows.filter((row) => row.playlist_id === owner);
  };

  // The order of registration matters for deleting progress: `/watch-progress/caught-up/:event`
  // also fits the pattern `/watch-progress/:stream/:type`, with "caught-up" as the stream, and
  // must therefore come first.
  const app = new Hono<SignedIn>()
    .get('/player/live/favorites', (context) => {
      const { rows } = profileListOf<{ channel_key: string }>(context, 'favorite_channels');
      return answer(context, { favorites: rows.map((row) => ({ channelKey: row.channel_key })) });
    })
    .post('/player/live/favorites', async (context) => {
      const body = await bodyOf(context);
      // `||` rather than `??`, because an absent name and a name that yields an empty key both
      // have to end in `missing`.
      const key = storedKey(textOf(body.channelName) ?? '') || missing('channelName');
      const row = { channel_key: key, channel_name: body.channelName, logo_url: textOf(body.logoUrl) };
      await putFirst(context, 'favorite_channels', row, (each) => each.channel_key === key);
      return answer(context, { channelKey: key });
    })
    .delete('/player/live/favorites/:key', (context) =>
      drop<{ channel_key: string }>(
        context,
        'favorite_channels',
        (row) => row.channel_key === context.req.param('key'),
      ),
    )
    .get('/bookmarks', (context) => answer(context, { items: ofActivePlaylist(context, 'bookmarks') }))
    .post('/bookmarks', async (context) => {
      const body = await bodyOf(context);
      const row = {
        ...readStream(body, ['movie', 'series'], streamOwner(context)),
        ...readAbout(body),
        rating: numberOf(body.rating),
        created_at: new Date().toISOString(),
      };
      // Saving the same stream again replaces its bookmark and moves it to the front, with a new
      // `created_at`.
      await putFirst(context, 'bookmarks', row, isSameStream(row));
      return answer(context, {}, 201);
    })
    .delete('/bookmarks/:stream/:type', (context) => drop(context, 'bookmarks', streamAsked(context)))

    .get('/watch-progress', (context) =>
      answer(context, { items: ofActivePlaylist(context, 'watch_progress') }),
    )
    .put('/watch-progress', async (context) => {
      const body = await bodyOf(context);
      // A playlist named in the body takes precedence over the one that `streamOwner` returns.
      const progress = readProgress(body, textOf(body.playlistId) ?? streamOwner(context));
      // The progress itself is stored before anything is derived from it, so the early returns
      // below lose nothing.
      await putFirst(context, 'watch_progress', progress, isSameStream(progress));
      // For an episode of 3,000,000 ms the border is 2,760,000 ms; a position exactly on it counts
      // as seen.
      const isSeen = progress.position_ms >= progress.duration_ms * SEEN;
      if (progress.media_type !== 'episode' || !isSeen) return answer(context);
      const next = readNextEpisode(progress, listOf(body.upcomingEpisodes));
      if (next) {
        // A next episode that already has progress keeps it. Putting the new row over it would set
        // its position back to 0.
        const known = ofActivePlaylist<Progress>(context, 'watch_progress').find(isSameStream(next));
        if (known) return answer(context);
        await putFirst(context, 'watch_progress', next, isSameStream(next));
        return answer(context, { nextEpisodeInserted: next });
      }
      // `next` is null both for an empty list and for the last episode of a list. Only a list that
      // was sent can show that nothing follows, so an empty one adds no tile.
      if (listOf(body.upcomingEpisodes).length === 0) return answer(context);
      const caughtUp = describeCaughtUp(progress);
      // Keeps one tile for a series in a playlist. The check of `kind` is needed because progress
      // rows in the same list can carry the same `series_id` and would otherwise be replaced.
      // Versions with the series ids 40 and 41 share a tile if both have the TMDB id 900; the name
      // decides when either lacks such an id.
      await putFirst<CaughtUp>(
        context,
        'watch_progress',
        caughtUp,
        (row) =>
          row.kind === 'caught_up' &&
          row.playlist_id === caughtUp.playlist_id &&
          // Each version of a series has an id of its own.
          (row.series_id === caughtUp.series_id ||
            (row.tmdb_id && caughtUp.tmdb_id
              ? row.tmdb_id === caughtUp.tmdb_id
              : row.series_name === caughtUp.series_name)),
      );
      return answer(context, { caughtUpInserted: caughtUp });
    })
    .delete('/watch-progress', async (context) => {
      // Clearing the history covers the recent channels too, which are in a list of their own.
      await profileListOf(context, 'recent-channels').put([]);
      // Takes the rows of all playlists of the profile, not just the active one, and the caught-up
      // tiles with them.
      return drop(context, 'watch_progress', () => true);
    })
    .delete('/watch-progress/caught-up/:event', (context) =>
      drop<CaughtUp>(context, 'watch_progress', (row) => row.event_id === context.req.param('event')),
    )
    .get('/watch-progress/series/:series', (context) => {
      const seriesId = Number(context.req.param('series'));
      // Caught-up tiles can have the same `series_id` but have no `media_type`, so the test for
      // 'episode' below keeps them out.
      const rows = ofActivePlaylist<Progress>(context, 'watch_progress');
      return answer(
        context,
        rows.filter((row) => row.series_id === seriesId && row.media_type === 'episode'),
      );
    })
    .delete('/watch-progress/:stream/:type', (context) =>
      drop(context, 'watch_progress', streamAsked(context)),
    )

    .get('/favorites/vod', (context) => {
      // Stored with the newest first and answered with the oldest first. `toReversed` makes a copy
      // and leaves the stored rows in their order.
      const [movies, series] = ['favorite_movies', 'favorite_series'].map((table) =>
        profileListOf<FavouriteTitle>(context, table).rows.toReversed(),
      );
      return answer(context, { movies: { data: movies }, series: { data: series } });
    })
    .get('/favorites/teams', (context) =>
      answer(context, { teams: profileListOf(context, 'favorite_teams').rows }),
    )
    .post('/favorites/teams', async (context) => {
      const body = await bodyOf(context);
      const { rows, put } = profileListOf<FavouriteTeam>(context, 'favorite_teams');
      // The id is the current time, or one more than the highest id if that is greater. With a
      // stored id of 1000 and a clock at 1000 the new team gets 1001, so two teams added in the
      // same millisecond differ.
      const team = {
        id: String(Math.max(Date.now(), ...rows.map(({ id }) => Number(id) + 1))),
        teamName: trimmedTextOf(body.teamName) ?? missing('teamName'),
        sport: textOf(body.sport) ?? missing('sport'),
        league: textOf(body.league),
        teamLogo: textOf(body.teamLogo),
        externalId: trimmedTextOf(body.externalId),
        externalApi: textOf(body.externalApi),
      };
      // Teams with the external ids 7 and 8 may share a name. Two teams without such an id are the
      // same when their names are equal.
      if (rows.some((row) => (row.externalId ?? row.teamName) === (team.externalId ?? team.teamName)))
        throw new Refused(409, 'This team is a favourite already');
      // New teams go to the end, so the negative slice cuts the oldest at the front.
      await put([...rows, team].slice(-KEPT_ROWS));
      return answer(context, team, 201);
    })
    .delete('/favorites/teams/:id', async (context) => {
      const { rows, put } = profileListOf<FavouriteTeam>(context, 'favorite_teams');
      const staying = rows.filter(({ id }) => id !== context.req.param('id'));
      // An equal length means that no row had this id. Unlike `drop`, this call then refuses
      // instead of reporting success.
      if (staying.length === rows.length) throw new Refused(404, 'No such team', { code: 'NOT_FOUND' });
      await put(staying);
      return answer(context);
    })
    .get('/favorites/stars', (context) =>
      answer(context, { stars: profileListOf(context, 'favorite_stars').rows.toReversed() }),
    )
    .post('/favorites/stars', async (context) => {
      const body = await bodyOf(context);
      const star = {
        id: randomUUID(),
        starName: trimmedTextOf(body.starName) ?? missing('starName'),
        starType: textOf(body.starType) ?? 'ACTOR',
        starPhoto: textOf(body.starPhoto),
        tmdbId: integerOf(body.tmdbId),
      };
      // The name identifies a star, since each call makes a new `id`. Adding the same name again
      // replaces the row and its id.
      await putFirst(context, 'favorite_stars', star, (row) => row.starName === star.starName);
      return answer(context, star);
    });

  // The two kinds differ in their list and in what `readFavourite` makes of the dates, so one loop
  // registers both on the same app.
  for (const kind of ['movies', 'series'] as const) {
    const table = `favorite_${kind}`;
    app
      .post(`/favorites/${kind}`, async (context) => {
        const row = readFavourite(await bodyOf(context), kind);
        await putFirst(context, table, row, (each) => each.tmdbId === row.tmdbId);
        return answer(context);
      })
      .delete(`/favorites/${kind}/:id`, (context) =>
        drop<FavouriteTitle>(context, table, (row) => row.tmdbId === Number(context.req.param('id'))),
      );
  }
  return app;
}

/**
 * Takes the wanted stream first and returns a test for rows. Caught-up tiles lack a `stream_id`
 * and so do not match.
 */
const isSameStream = (one: StreamRow) => (other: Partial<StreamRow>) =>
  one.playlist_id === other.playlist_id &&
  one.stream_id === other.stream_id &&
  one.media_type === other.media_type;

/**
 * `types` holds the media types the caller accepts: bookmarks take whole series, progress takes
 * single episodes.
 */
function readStream(body: Record<string, unknown>, types: string[], playlistId: string): StreamRow {
  return {
    playlist_id: playlistId,
    stream_id: integerOf(body.streamId) ?? missing('streamId'),
    media_type: oneOf(types, body.mediaType) ?? missing('mediaType'),
  };
}

function readAbout(body: Record<string, unknown>) {
  return {
    title: textOf(body.title) ?? missing('title'),
    poster_url: textOf(body.posterUrl),
    backdrop_url: textOf(body.backdropUrl),
    year: textOf(body.year),
    tmdb_id: integerOf(body.tmdbId),
  };
}

function readProgress(body: Record<string, unknown>, playlistId: string): Progress {
  // Progress has no field for the year, so it is taken out before the rest is spread into the row.
  const { year: _, ...about } = readAbout(body);
  return {
    ...readStream(body, ['movie', 'episode'], playlistId),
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
function readNextEpisode(seen: Progress, upcoming: unknown[]): Progress | null {
  const episodes = upcoming.map(recordOf);
  // With the ids 11 and 12 in the list, finishing 11 gives 12. Finishing 10, which is not listed,
  // makes `findIndex` return -1, so index 0 and episode 11 follow. Finishing 12 reads past the end
  // and gives undefined.
  const next = episodes[episodes.findIndex(({ id }) => id === seen.stream_id) + 1];
  const streamId = integerOf(next?.id);
  if (!next || streamId === undefined) return null;
  // What is not overwritten here, such as the playlist, title, pictures and series id, carries
  // over from the finished episode.
  return {
    ...seen,
    subtitle: undefined,
    stream_id: streamId,
    position_ms: 0,
    season_number: integerOf(next.season),
    episode_number: integerOf(next.episode),
    container_extension: textOf(next.ext),
  };
}

/**
 * Leaves out the stream, position and episode numbers, so the tile stands for the series as a
 * whole. The pictures are stored as well, although `CaughtUp` does not list them.
 */
function describeCaughtUp({ title, ...seen }: Progress): CaughtUp {
  const { playlist_id, series_id, tmdb_id, poster_url, backdrop_url, updated_at } = seen;
  const about = { playlist_id, series_id, tmdb_id, poster_url, backdrop_url, updated_at };
  return { kind: 'caught_up', event_id: randomUUID(), series_name: title, ...about };
}

function readFavourite(body: Record<string, unknown>, kind: 'movies' | 'series') {
  const tmdbId = integerOf(body.tmdbId) ?? missing('tmdbId');
  const title = trimmedTextOf(body.title) ?? trimmedTextOf(body.name) ?? missing('title');
  // Series carry their title a second time as `name`, and take `releaseDate` when no
  // `firstAirDate` was sent.
  const names =
    kind === 'movies'
      ? { title, release_date: textOf(body.releaseDate) }
      : { title, name: title, first_air_date: textOf(body.firstAirDate) ?? textOf(body.releaseDate) };
  return { id: String(tmdbId), tmdbId, ...names, poster_path: textOf(body.posterPath), genres: [] };
}
