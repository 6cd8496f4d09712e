/*
 * Answers requests about one title: its details, similar titles, versions in the playlist, images,
 * trailer and the address that plays it. Some routes name the title by a key, which may be a TMDB
 * id or a stream id and is resolved against the opened view; others take a plain TMDB id, which
 * goes straight to the film data. Routes that take a playlistId look up that playlist of the
 * household first and open the view or the server for it. Nothing is kept here between requests,
 * and the view is opened anew for each request that needs one.
 */
import type { Context } from 'hono';
import { readTitleName } from '#text/title_names.ts';
import { recordOf, textOf, trimmedTextOf } from '../../unknown.ts';
import { idInPath, missing, notFound, type SignedIn } from '../calls.ts';
import { seriesDetail, serverOf, withFilmData } from '../catalogue.ts';
import type { Details, Kind } from '../film_data/film_records.ts';
import { findPlaylist, type Playlist } from '../playlists.ts';
import type { ListedTitle } from '../provider_clients/provider_client.ts';
import { answer, bodyOf, queryOf, routes } from '../routes.ts';
import {
  describeImages,
  type ExplorerParts,
  filmsFor,
  openTitleView,
  type TitleView,
  viewsWith,
} from './title_view.ts';

/** Everything about one title. */
export function itemRoutes(parts: ExplorerParts) {
  const playlistOf = (context: Context<SignedIn>, id: unknown) =>
    findPlaylist(context.var.household, textOf(id));
  const byKey = async (context: Context<SignedIn>) => {
    const view = await openTitleView(context, parts);
    return {
      view,
      title: await findTitle(view, context.req.param('key') ?? '', kindOf(queryOf(context).type)),
    };
  };
  // Unlike a key, a TMDB id without a type is taken for a film only; a series needs type=tv or
  // type=series in the query.
  const byTmdbId = async (context: Context<SignedIn>, playlist?: Playlist) => {
    const id = {
      kind: kindOf(queryOf(context).type) ?? 'movie',
      tmdbId: idInPath(context, 'id'),
    };
    return (await filmsFor(context, parts, playlist).details(id)) ?? notFound();
  };

  /** Names every playlist of the household that plays the title. */
  const itemOf = async (context: Context<SignedIn>, view: TitleView, title: Details) => {
    // The first view that has the title supplies the fields, and the playlists of all views are
    // joined. With no such view the list stays empty and the fields come from the view that was
    // passed in.
    const items = (await viewsWith(title, view, context, parts)).map((each) => each.mediaItem(title));
    const availablePlaylists = items.flatMap((item) => item.availablePlaylists);
    return { ...(items[0] ?? view.mediaItem(title)), availablePlaylists };
  };

  return routes()
    .get('/explorer/item/:key', async (context) => {
      const { view, title } = await byKey(context);
      return answer(context, { item: await itemOf(context, view, title) });
    })
    .get('/explorer/item/:key/similar', async (context) => {
      const { view, title } = await byKey(context);
      const similar = view.shown(await view.films.similar(title)).filter(({ posterPath }) => posterPath);
      return answer(context, { items: view.availableFirst(similar).map((each) => view.mediaItem(each)) });
    })
    .get('/explorer/item/:key/versions', async (context) => {
      const { view, title } = await byKey(context);
      const source = { playlistId: view.playlist?.id ?? '', sourcePlaylist: view.playlist?.name ?? '' };
      const versions = view
        .versionsOf(title)
        .flatMap(({ streamId, quality, name, qualityScore }) =>
          streamId ? { streamId, quality, name, qualityScore, ...source } : [],
        );
      return answer(context, { versions });
    })
    .get('/explorer/tmdb-item/:id', async (context) => {
      // The title is found by its TMDB id alone, so both can load at once; by a key it would have
      // to wait for the view.
      const [view, title] = await Promise.all([openTitleView(context, parts), byTmdbId(context)]);
      const item = await itemOf(context, view, title);
      return answer(context, { item, tmdbImages: describeImages(view.films, title) });
    })
    .get('/explorer/tmdb-images/:id', async (context) =>
      answer(context, describeImages(filmsFor(context, parts), await byTmdbId(context))),
    )
    .get('/explorer/trailer/:id', async (context) =>
      answer(context, { trailerUrl: (await byTmdbId(context)).trailerUrl ?? notFound() }),
    )
    .get('/explorer/similar-item/:id', async (context) => {
      const playlist = playlistOf(context, queryOf(context).playlistId);
      const [view, title] = await Promise.all([
        openTitleView(context, parts, playlist),
        byTmdbId(context, playlist),
      ]);
      const item = view.mediaItem(title);
      const chosen = view.matching?.titles?.byStreamId(title.kind, queryOf(context).streamId ?? '');
      // Spread after the item, so the stream that the caller named replaces the availability
      // fields. If the playlist has no such stream, this is undefined and the item stays as it
      // was.
      const stream = chosen && {
        isAvailableInPlaylist: true,
        playlistId: playlist.id,
        streamId: chosen.streamId,
        streamName: chosen.name,
      };
      return answer(context, { item: { ...item, ...stream } });
    })
    .get('/explorer/series-info', async (context) => {
      const playlist = playlistOf(context, queryOf(context).playlistId);
      const own = await seriesDetail(playlist, queryOf(context).seriesId ?? missing('seriesId'));
      return answer(context, await withFilmData(context, parts, playlist, 'tv', own));
    })
    .post('/explorer/stream-details', async (context) => {
      const body = await bodyOf(context);
      const playlist = playlistOf(context, body.playlistId);
      const view = await openTitleView(context, parts, playlist);
      const title = await findTitle(
        view,
        idOf(body.recommendationItemId) ?? missing('recommendationItemId'),
        kindOf(body.type),
      );
      const { availablePlaylists, ...item } = view.mediaItem(title);
      // A title that the playlist lacks has no entry here and ends as not found, even though its
      // film data is known.
      const match = availablePlaylists[0] ?? notFound();
      const best = view.versionsOf(title)[0] ?? notFound();
      // Only a film gets its address here; the episodes of a series get theirs from
      // /explorer/stream-url.
      const streamUrl = title.kind === 'movie' ? filmAddress(playlist, best) : undefined;
      return answer(context, { details: { ...item, ...match, streamUrl } });
    })
    .post('/explorer/stream-url', async (context) => {
      const body = await bodyOf(context);
      const playlist = playlistOf(context, body.playlistId);
      const streamId = idOf(body.streamId) ?? missing('streamId');
      const extension = trimmedTextOf(body.containerExtension);
      if (kindOf(body.contentType) === 'tv') {
        // Without an episodeId the streamId is taken for the episode's own id.
        const episodeId = idOf(body.episodeId) ?? streamId;
        return answer(context, {
          streamUrl: serverOf(playlist).streamAddress('series', episodeId, extension ?? 'mp4'),
        });
      }
      if (playlist.type === 'M3U') {
        const matching = parts.matchings.of(playlist);
        // The titles are read only after prepare() has finished. The address is the one in the
        // list, so a containerExtension in the request has no effect here.
        await matching.prepare();
        return answer(context, {
          streamUrl: matching.titles?.byStreamId('movie', streamId)?.address ?? notFound(),
        });
      }
      const server = serverOf(playlist);
      // The request's extension wins; only without one is the server asked for the film's, and mp4
      // is the last resort.
      const container =
        extension ??
        trimmedTextOf(
          recordOf((await server.details('get_vod_info', streamId)).movie_data).container_extension,
        );
      return answer(context, { streamUrl: server.streamAddress('movie', streamId, container ?? 'mp4') });
    });
}

/**
 * "Series" and "TV" give tv, any other text gives movie, and a value that is not text gives
 * undefined, which lets findTitle try both kinds.
 */
export const kindOf = (type: unknown): Kind | undefined =>
  typeof type !== 'string' ? undefined : /^(tv|series)$/i.test(type) ? 'tv' : 'movie';

/**
 * Request bodies may carry an id as a number: 42 becomes "42", as stream ids are looked up as
 * text.
 */
export const idOf = (value: unknown) => (typeof value === 'number' ? String(value) : trimmedTextOf(value));

function filmAddress(playlist: Playlist, { address, streamId, extension = 'mp4' }: ListedTitle) {
  const isXtream = playlist.type === 'XTREAM' && streamId;
  return isXtream ? serverOf(playlist).streamAddress('movie', streamId, extension) : address;
}

/**
 * A key is "tmdb_lookup_" with a TMDB id, or a bare number. A bare number is a TMDB id that the playlist has,
 * else one of its stream ids, else any TMDB id. Without a kind, films come before series.
 */
async function findTitle(view: TitleView, key: string, kind: Kind | undefined) {
  // "tmdb_lookup_603" gives a prefix and 603, while "603" gives no prefix. Fifteen digits stay
  // within the integers that a number holds exactly.
  const [, prefix, digits] = /^(tmdb_lookup_)?(\d{1,15})$/.exec(key) ?? notFound();
  const tmdbId = Number(digits);
  const kinds: Kind[] = kind ? [kind] : ['movie', 'tv'];
  const titles = view.matching?.titles;
  const listedKind = kinds.find((each) => titles?.hasTmdbId(each, tmdbId));
  const stream = !prefix && !listedKind && kinds.map((each) => titles?.byStreamId(each, key)).find(Boolean);
  // A stream whose title cannot be identified ends as not found, rather than being shown as the
  // unrelated title whose TMDB id happens to equal the stream id.
  if (stream) return (await identify(view, stream)) ?? notFound();
  for (const each of listedKind ? [listedKind] : kinds) {
    const title = await view.films.details({ kind: each, tmdbId });
    if (title) return title;
  }
  return notFound();
}

/** Finds the title of a stream by its TMDB id, or else by its name, year and country. */
async function identify({ films }: TitleView, { kind, tmdbId, name }: ListedTitle) {
  if (tmdbId) return films.details({ kind, tmdbId });
  const found = await films.identify(kind, readTitleName(name));
  return found && films.details(found);
}
