/*
 * Serves the calls for what a profile marks: live channels, bookmarks, films, series, teams and
 * stars. Bodies are read into rows by the helpers at the end, then `putFirst` or `drop` rewrites
 * the profile's list and publishes the change after the write. Teams are checked for duplicates
 * and appended directly. Bookmarks are tied to the playlist that `streamOwner` returns, while the
 * other marks hold for the whole profile.
 */
import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { storedKey } from '#text/channels/stored_key.ts';
import { integerOf, numberOf, oneOf, textOf, trimmedTextOf } from '../../unknown.ts';
import { missing, profileListOf, type SignedIn } from '../calls.ts';
import { withoutLostDemo } from '../demo/invented_titles.ts';
import type { BackendParts } from '../parts.ts';
import { streamOwner } from '../playlists.ts';
import { Refused } from '../refused.ts';
import { answer, bodyOf, created, done, routes } from '../routes.ts';
import { publisher } from './publisher.ts';

/** A stream id is meaningful only together with its playlist. */
type StoredBookmark = Api.Bookmark & { playlist_id: string };
interface FavouriteChannel {
  /**
   * Made by `storedKey` from the channel's name. It identifies the favourite when it is added
   * again or deleted.
   */
  channel_key: string;
}

/**
 * Limits each list separately. `putFirst` cuts at the end and the teams are cut at the front,
 * which in both cases removes the oldest.
 */
const KEPT_ROWS = 2000;

/** A profile's favourites and bookmarks. Each change is published to the account's other devices. */
export function markRoutes({ realtime, demoAddress }: BackendParts) {
  // Passes the rows through `withoutLostDemo` before they are answered, then turns them round:
  // stored newest first, they are sent oldest first. The stored list itself is not changed.
  const favouritesOf = <Row extends { tmdbId?: Api.Maybe<number> }>(
    context: Context<SignedIn>,
    table: string,
  ) =>
    withoutLostDemo(profileListOf<Row>(context, table).rows, context.var.household, demoAddress).toReversed();

  /** Puts the row first, and removes the one that `isSame` matches. */
  async function putFirst<Row extends object>(
    context: Context<SignedIn>,
    table: string,
    row: Row,
    isSame: (row: Row) => boolean,
  ) {
    const shelf = profileListOf<Row>(context, table);
    // At most one row is replaced. If none matches, `old` is undefined, the filter below keeps all
    // rows, and the list grows by one.
    const old = shelf.rows.find(isSame);
    await shelf.put([row, ...shelf.rows.filter((each) => each !== old)].slice(0, KEPT_ROWS));
    // Waits for the write above, so other devices do not hear of a mark that failed to be stored.
    publisher(realtime, table)(context, row, old);
  }

  // Counterpart of `putFirst`: writes the list without the matching rows, then publishes each
  // removed row with null as its new state. Matching nothing is no error, so deleting the same
  // mark twice succeeds both times.
  async function drop<Row extends object>(
    context: Context<SignedIn>,
    table: string,
    isMeant: (row: Row) => boolean,
  ) {
    const shelf = profileListOf<Row>(context, table);
    const dropped = shelf.rows.filter(isMeant);
    await shelf.put(shelf.rows.filter((row) => !dropped.includes(row)));
    for (const row of dropped) publisher(realtime, table)(context, null, row);
    return done(context);
  }

  // Films and series are recognised by their TMDB id. Adding one again replaces the stored row
  // with the newly sent details and moves it to the front.
  async function addTitle(context: Context<SignedIn>, table: string, title: Api.FavouriteTitle) {
    await putFirst(context, table, title, (each) => each.tmdbId === title.tmdbId);
    return done(context);
  }
  // The path holds text and the row a number. A path that is no number becomes NaN, which matches
  // no title.
  const dropTitle = (context: Context<SignedIn>, table: string) =>
    drop<Api.FavouriteTitle>(context, table, ({ tmdbId }) => tmdbId === Number(context.req.param('id')));

  return routes()
    .get('/player/live/favorites', (context) => {
      const { rows } = profileListOf<FavouriteChannel>(context, 'favorite_channels');
      return answer(context, { favorites: rows.map((row) => ({ channelKey: row.channel_key })) });
    })
    .post('/player/live/favorites', async (context) => {
      const body = await bodyOf(context);
      // `||` also catches the empty key, so a name from which no key can be made is treated like
      // an absent one.
      const key = storedKey(textOf(body.channelName) ?? '') || missing('channelName');
      const row = { channel_key: key, channel_name: body.channelName, logo_url: textOf(body.logoUrl) };
      await putFirst(context, 'favorite_channels', row, (each) => each.channel_key === key);
      return answer(context, { channelKey: key });
    })
    .delete('/player/live/favorites/:key', (context) =>
      drop<FavouriteChannel>(
        context,
        'favorite_channels',
        (row) => row.channel_key === context.req.param('key'),
      ),
    )

    .get('/bookmarks', (context) => {
      const owner = streamOwner(context);
      const { rows } = profileListOf<StoredBookmark>(context, 'bookmarks');
      // Bookmarks of the profile's other playlists stay stored but are not shown, because their
      // stream ids mean nothing here.
      return answer(context, { items: rows.filter((row) => row.playlist_id === owner) });
    })
    .post('/bookmarks', async (context) => {
      const body = await bodyOf(context);
      const row: StoredBookmark = {
        playlist_id: streamOwner(context),
        stream_id: integerOf(body.streamId) ?? missing('streamId'),
        media_type: oneOf(['movie', 'series'] as const, body.mediaType) ?? missing('mediaType'),
        ...readAbout(body),
        rating: numberOf(body.rating),
        created_at: new Date().toISOString(),
      };
      // The row serves as its own key, so bookmarking the same stream again renews the bookmark
      // instead of adding a second.
      await putFirst(context, 'bookmarks', row, isBookmarkOf(row));
      return created(context, {});
    })
    .delete('/bookmarks/:stream/:type', (context) => {
      const { stream, type } = context.req.param();
      // The same three fields that a bookmark is stored under. Since the playlist comes from
      // `streamOwner`, a bookmark of another playlist with the same stream id is left alone.
      const asked = { playlist_id: streamOwner(context), stream_id: Number(stream), media_type: type };
      return drop(context, 'bookmarks', isBookmarkOf(asked));
    })

    .get('/favorites/vod', (context) => {
      return answer(context, {
        movies: { data: favouritesOf<Api.FavouriteTitle>(context, 'favorite_movies') },
        series: { data: favouritesOf<Api.FavouriteTitle>(context, 'favorite_series') },
      });
    })
    .post('/favorites/movies', async (context) =>
      addTitle(context, 'favorite_movies', readFilm(await bodyOf(context))),
    )
    .post('/favorites/series', async (context) =>
      addTitle(context, 'favorite_series', readSeries(await bodyOf(context))),
    )
    .delete('/favorites/movies/:id', (context) => dropTitle(context, 'favorite_movies'))
    .delete('/favorites/series/:id', (context) => dropTitle(context, 'favorite_series'))

    .get('/favorites/teams', (context) =>
      answer(context, { teams: profileListOf<Api.Team>(context, 'favorite_teams').rows }),
    )
    .post('/favorites/teams', async (context) => {
      const body = await bodyOf(context);
      const { rows, put } = profileListOf<Api.Team>(context, 'favorite_teams');
      // Ids rise strictly: the current time is used unless a stored id has reached it. If the
      // highest is 5000 and the clock says 4998, the new id is 5001.
      const team = {
        id: String(Math.max(Date.now(), ...rows.map(({ id }) => Number(id) + 1))),
        teamName: trimmedTextOf(body.teamName) ?? missing('teamName'),
        sport: textOf(body.sport) ?? missing('sport'),
        league: textOf(body.league),
        teamLogo: textOf(body.teamLogo),
        externalId: trimmedTextOf(body.externalId),
        externalApi: textOf(body.externalApi),
      };
      // The external id goes before the name, so equal names with different external ids are two
      // teams. The check comes before the write, and a refused team leaves the list as it was.
      if (rows.some((row) => (row.externalId ?? row.teamName) === (team.externalId ?? team.teamName)))
        throw new Refused(409, 'This team is a favourite already');
      // Appends, unlike `putFirst`, so the list can be answered as stored, with the oldest team
      // first.
      await put([...rows, team].slice(-KEPT_ROWS));
      return created(context, team);
    })
    .delete('/favorites/teams/:id', async (context) => {
      const { rows, put } = profileListOf<Api.Team>(context, 'favorite_teams');
      const staying = rows.filter(({ id }) => id !== context.req.param('id'));
      // Nothing was filtered out, so the id is unknown. The refusal comes before the write.
      if (staying.length === rows.length) throw new Refused(404, 'No such team', { code: 'NOT_FOUND' });
      await put(staying);
      return done(context);
    })

    .get('/favorites/stars', (context) =>
      answer(context, { stars: favouritesOf<Api.FavouriteStar>(context, 'favorite_stars') }),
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
      // Compares names, because the `id` made above is new for each call and cannot match a stored
      // row.
      await putFirst(context, 'favorite_stars', star, (row) => row.starName === star.starName);
      return answer(context, star);
    });
}

type BookmarkKey = Record<'playlist_id' | 'media_type', string> & { stream_id: number };
/**
 * The key comes first so that the result can be passed on as the test that `putFirst` and `drop`
 * expect. It compares the playlist too, as two playlists can use the same stream id for different
 * titles.
 */
const isBookmarkOf = (one: BookmarkKey) => (other: StoredBookmark) =>
  one.playlist_id === other.playlist_id &&
  one.stream_id === other.stream_id &&
  one.media_type === other.media_type;

/** What bookmarks and progress say about their title. */
export function readAbout(body: Record<string, unknown>) {
  // The title is the one field that is required; the others stay undefined when `textOf` or
  // `integerOf` finds no value.
  return {
    title: textOf(body.title) ?? missing('title'),
    poster_url: textOf(body.posterUrl),
    backdrop_url: textOf(body.backdropUrl),
    year: textOf(body.year),
    tmdb_id: integerOf(body.tmdbId),
  };
}

/**
 * The part that films and series have in common; `readFilm` and `readSeries` add the dates. The
 * TMDB id is kept twice, as text in `id` and as the number by which titles are compared.
 */
function readFavourite(body: Record<string, unknown>): Api.FavouriteTitle {
  const tmdbId = integerOf(body.tmdbId) ?? missing('tmdbId');
  // Accepts `name` where `title` gives no text, so a series may be sent with either.
  const title = trimmedTextOf(body.title) ?? trimmedTextOf(body.name) ?? missing('title');
  return { id: String(tmdbId), tmdbId, title, poster_path: textOf(body.posterPath), genres: [] };
}

const readFilm = (body: Record<string, unknown>): Api.FavouriteTitle => ({
  ...readFavourite(body),
  release_date: textOf(body.releaseDate),
});

function readSeries(body: Record<string, unknown>): Api.FavouriteTitle {
  const series = readFavourite(body);
  // A body with just `releaseDate` still gives the series a first air date.
  const firstAirDate = textOf(body.firstAirDate) ?? textOf(body.releaseDate);
  return { ...series, name: series.title, first_air_date: firstAirDate };
}
