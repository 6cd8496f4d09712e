/*
 * Answers devices with the categories, lists and single titles of the household's active playlist.
 * A list request opens a client for the provider, turns a missing response into a 502, maps each
 * raw row to the API's form and, on request, joins the versions of one channel or title. A detail
 * request reads the provider's own data where the playlist is an Xtream one and then lays the film
 * database's data over it. The `describe…` functions accept loosely typed rows and leave unknown
 * values undefined. The module keeps no state between requests.
 */
import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { readChannelName } from '#text/channels/provider_name.ts';
import { liveQualityRank } from '#text/channels/stream_quality.ts';
import { tellNamesakesApart } from '#text/namesakes.ts';
import { qualityRank } from '#text/quality_labels.ts';
import { categoryIdsOfRow, readTmdbId, saysNothing } from '#text/row_values.ts';
import { seasonEpisodeEntries } from '#text/season_rows.ts';
import {
  groupingKey,
  qualifierOf,
  readFilmName,
  readTitleName,
  shownName,
  type TitleName,
} from '#text/title_names.ts';
import { TitleRows } from '#text/title_rows.ts';
import { listOf, recordOf, textOf } from '../unknown.ts';
import { notFound, type SignedIn } from './calls.ts';
import { describeFilmData, type ExplorerParts, filmsFor } from './explorer/title_view.ts';
import { optional } from './film_data/film_database.ts';
import type { Kind } from './film_data/film_records.ts';
import { needPlaylistFor, type Playlist } from './playlists.ts';
import { type CatalogueKind, XtreamServer } from './provider_clients/xtream_server.ts';
import { Refused } from './refused.ts';
import { answer, queryOf, routes } from './routes.ts';

type Row = Record<string, unknown>;

/** Serves the active playlist's catalogue to devices that cannot reach its provider themselves. */
export function catalogueRoutes(parts: ExplorerParts) {
  // Binds the kind when the routes are set up and returns the handler. A missing response fails
  // here with a 502, whereas the bootstrap route below passes it on as an empty list.
  const categories = (kind: CatalogueKind) => async (context: Context<SignedIn>) =>
    answer<{ categories: Api.Category[] }>(context, {
      categories: answered(await openServer(context).categories(kind)),
    });
  async function items<Entry extends Item>(
    context: Context<SignedIn>,
    kind: CatalogueKind,
    describe: (row: Row, id: number) => Entry,
  ) {
    // Rows without a usable id are dropped, because a device could not ask for them: a `stream_id`
    // of "42" becomes 42, while "abc" or an empty text yields no entry.
    const all = answered(await openServer(context).items(kind)).flatMap((row) => {
      const id = whole(kind === 'series' ? row.series_id : row.stream_id);
      return id === undefined ? [] : describe(row, id);
    });
    // Without this parameter each row stays an entry of its own, with exactly one element in
    // `resolutions`. The grouping below relies on that element.
    if (queryOf(context).grouped !== '1') return all;
    if (kind === 'live') return groupedChannels(all);
    return groupedTitles(kind === 'series' ? kind : 'movie', all);
  }

  return routes()
    .get('/player/bootstrap', async (context) => {
      const playlist = needPlaylistFor(context);
      const { id, name, type, movieCount, seriesCount, channelCount } = playlist;
      // Playlists of another type get null here instead of the 422 that `openServer` would throw,
      // so their devices still receive the playlist with three empty category lists.
      const server = type === 'XTREAM' ? openServer(context) : null;
      const listOfKind = async (kind: CatalogueKind) => ({
        categories: (await server?.categories(kind)) ?? [],
      });
      // The three requests run side by side. A response that is undefined becomes an empty list,
      // but a request that throws fails the whole bootstrap.
      const [live, vod, series] = await Promise.all([
        listOfKind('live'),
        listOfKind('vod'),
        listOfKind('series'),
      ]);
      const cacheSources = { live: 'source', vod: 'source', series: 'source' };
      const counts = { movieCount, seriesCount, channelCount };
      return answer(context, { playlist: { id, name, type, ...counts }, live, vod, series, cacheSources });
    })
    .get('/player/live/categories', categories('live'))
    .get('/player/vod/categories', categories('vod'))
    .get('/player/series/categories', categories('series'))
    .get('/player/live/channels', async (context) =>
      answer(context, { channels: await items(context, 'live', describeChannel) }),
    )
    .get('/player/vod/movies', async (context) =>
      answer(context, { movies: await items(context, 'vod', describeFilm) }),
    )
    .get('/player/series', async (context) =>
      answer(context, { series: await items(context, 'series', describeSeries) }),
    )
    .get('/player/vod/movie/:id', async (context) => {
      // The id stays text for the provider's request and is turned into a number only for the
      // answer, after `withFilmData`, so that the `streamId` from the path overrides whatever the
      // merged details hold.
      const [playlist, id] = [needPlaylistFor(context), context.req.param('id')];
      const own = playlist.type === 'XTREAM' ? await filmDetail(playlist, id) : null;
      const movie = await withFilmData(context, parts, playlist, 'movie', own);
      return answer(context, { movie: { ...movie, streamId: whole(id) ?? notFound() } });
    })
    .get('/player/series/:id', async (context) => {
      const playlist = needPlaylistFor(context);
      const own = playlist.type === 'XTREAM' ? await seriesDetail(playlist, context.req.param('id')) : null;
      return answer(context, { series: await withFilmData(context, parts, playlist, 'tv', own) });
    });
}

async function filmDetail(playlist: Playlist, id: string) {
  const found = await serverOf(playlist).details('get_vod_info', id);
  // An answer without a stream id is taken to mean that the provider does not know the film, so
  // the caller gets a 404 and not a film with empty fields.
  if (!recordOf(found.movie_data).stream_id) notFound();
  return describeFilmDetail(found);
}

export async function seriesDetail(playlist: Playlist, id: string) {
  const found = await serverOf(playlist).details('get_series_info', id);
  // Only a missing value is a 404. An empty array or object is truthy, so a series that has no
  // episodes yet is still described.
  if (!found.episodes) notFound();
  return describeSeriesDetail(found);
}

/**
 * Adds what the film database knows, in the viewer's language. That is all there is for M3U lists and
 * portals, which devices read themselves: their titles are known here by the TMDB id that is sent.
 */
export async function withFilmData(
  context: Context<SignedIn>,
  parts: ExplorerParts,
  playlist: Playlist,
  kind: Kind,
  details: { tmdbId: number | undefined } | null,
) {
  // The provider's id wins. `||` also passes over 0, so the id sent by the device is used whenever
  // the provider has no real one.
  const tmdbId = details?.tmdbId || whole(queryOf(context).tmdbId ?? null);
  const films = filmsFor(context, parts, playlist);
  const request = tmdbId ? films.details({ kind, tmdbId }) : Promise.resolve(undefined);
  // Without provider details the request is awaited bare, so its failure reaches the caller: there
  // would be nothing else to show.
  const title = await (details ? optional(request) : request);
  if (!title) return details ?? notFound();
  const { durationSecs, ...known } = describeFilmData(films, title);
  // Empty values are removed because the later spread wins: an empty text from the database would
  // otherwise erase the provider's. `durationSecs` is spread first for the opposite reason: with
  // 6000 from the database and 7200 from the provider, the result is 7200.
  const added = Object.entries(known).filter(([, value]) => value);
  // The provider's copy may be a longer cut.
  return { durationSecs, ...details, ...Object.fromEntries(added) };
}

/** Its requests end when the caller has gone. */
export const openServer = (context: Context<SignedIn>) =>
  serverOf(needPlaylistFor(context), context.req.raw.signal);

/** Only Xtream servers are browsed from here; devices read the other providers themselves. */
export function serverOf(playlist: Playlist, signal?: AbortSignal) {
  // The signal is optional. `filmDetail` and `seriesDetail` pass none, so their requests are not
  // tied to the caller's connection.
  if (playlist.type === 'XTREAM') return new XtreamServer(playlist, signal);
  if (playlist.type === 'MAC_PORTAL')
    throw new Refused(422, 'The device reads portals itself', { code: 'MAC_PORTAL_NOT_SUPPORTED' });
  throw new Refused(422, 'The device reads this playlist itself');
}

/** Fails when the provider did not respond, so that an outage does not look like an empty list. */
function answered<Row>(list: Row[] | undefined) {
  // An empty array is truthy and passes, as a provider may really have nothing of a kind.
  if (!list) throw new Refused(502, 'The provider does not answer', { code: 'PLAYLIST_UNREACHABLE' });
  return list;
}

/**
 * What grouping needs to know of a channel, film or series. Channels have no `rawNames`; their
 * `name` is already the provider's own.
 */
interface Item {
  name: string;
  categoryIds: string[];
  epgChannelId?: string | null | undefined;
  tmdbId?: number | null | undefined;
  rawNames?: string[];
  resolutions: { rank: number; isBackup: boolean }[];
}

/** Channels of one name are different ones when both their guide ids and their categories differ. */
function isNamesake(one: Item, other: Item) {
  // The part after "@" and the case are ignored, so "News.uk@HD" and "news.uk" count as one guide
  // id. An entry without a guide id is never a namesake and joins the channel that has its name.
  const [mine, theirs] = [one, other].map(({ epgChannelId }) => epgChannelId?.split('@')[0]?.toLowerCase());
  return !!mine && !!theirs && mine !== theirs && one.categoryIds[0] !== other.categoryIds[0];
}

/** Providers list a channel once per quality. This groups those entries as versions of one channel. */
function groupedChannels<Entry extends Item>(items: Entry[]) {
  const channels = new Map<string, Entry[]>();
  for (const item of items) {
    let { key } = readChannelName(item.name);
    // Each added line break opens a further group for the same name. If "News" holds a.uk in
    // category 1, then b.us in category 2 moves on to "News\n", and a later b.us in category 2
    // follows it there. The loop ends at the latest at a key that is not in use yet.
    while (channels.get(key)?.some((other) => isNamesake(item, other))) key += '\n';
    const versions = channels.get(key);
    if (versions) versions.push(item);
    else channels.set(key, [item]);
  }
  // A Map keeps the order of insertion, so channels appear in the order in which the provider
  // first names them.
  return Array.from(channels.values(), joined<Entry>);
}

/** The same for films and series, as devices group them. */
function groupedTitles<Entry extends Item>(kind: 'movie' | 'series', items: Entry[]) {
  const read = kind === 'movie' ? readFilmName : readTitleName;
  // `names` runs parallel to `items`. The places that `TitleRows` hands back index both arrays, so
  // neither may be filtered or sorted before the titles are joined.
  const names = items.map(({ rawNames: [name = ''] = [] }) => read(name));
  const rows = new TitleRows(kind, (place) => groupingKey(names[place]!));
  for (const name of names) rows.add(groupingKey(name));
  // A title arrives as one place or as a list of places; `flat` makes a list of both.
  const titles = rows
    .titles((place) => {
      const name = names[place]!;
      return { year: name.year, qualifier: qualifierOf(name), tmdbId: items[place]!.tmdbId ?? null };
    })
    .map((places) => joined([places].flat().map((place) => items[place]!)));
  // Runs after joining, so that it compares whole titles and not versions of one. The first raw
  // name is that of the best version, as `joined` sorts before it collects the names.
  return tellNamesakesApart(titles, ({ rawNames: [name = ''] = [] }) => readTitleName(name));
}

function joined<Entry extends Item>(versions: Entry[]): Entry {
  // A backup ranks just below a main stream of its own quality: with rank 3 it scores 2.5, which
  // still beats a main stream of rank 2. Only the first resolution is read, so the entries must
  // not have been joined before.
  const score = ({ resolutions: [version] }: Item) => version!.rank - (version!.isBackup ? 0.5 : 0);
  // Sorts the caller's array in place. Equal scores keep the provider's order.
  versions.sort((a, b) => score(b) - score(a));
  // The best version supplies the id, name, logo and the other single values. Categories are
  // united without duplicates, so the title can still be found in each category that lists one of
  // its versions.
  return {
    ...versions[0]!,
    categoryIds: [...new Set(versions.flatMap(({ categoryIds }) => categoryIds))],
    ...(versions[0]!.rawNames && { rawNames: versions.flatMap(({ rawNames = [] }) => rawNames) }),
    resolutions: versions.flatMap(({ resolutions }) => resolutions),
  };
}

/**
 * Cuts off decimals, so "12.9" gives 12. Null and the empty text are excluded by hand because
 * `Number` turns both into 0. Numbers beyond the safe integer range give undefined, as they could
 * stand for a neighbouring id.
 */
const whole = (value: unknown) => {
  const number = Math.trunc(Number(value));
  return value !== null && value !== '' && Number.isSafeInteger(number) ? number : undefined;
};
/**
 * Reads the leading number of a text, so "7.5/10" gives 7.5. Zero becomes undefined just like
 * unreadable text, so a rating of 0 counts as no rating.
 */
const decimal = (value: unknown) => Number.parseFloat(String(value)) || undefined;
/** Servers send some texts as numbers. */
const text = (value: unknown) =>
  value === null || value === undefined || value === '' ? undefined : String(value);
const described = (value: unknown) => {
  const known = text(value);
  return known && !saysNothing(known) ? known : undefined;
};
/**
 * Accepts a list or a single value; an empty list gives undefined.
 */
const first = (value: unknown) => text(Array.isArray(value) ? value[0] : value);
/**
 * Accepts true, 1 and "1". Everything that does not convert to 1, such as the text "true" or a
 * missing value, means no.
 */
const yes = (value: unknown) => value === true || Number(value) === 1;

function describeChannel(row: Row, streamId: number): Api.Channel {
  const name = text(row.name) ?? '';
  const categoryIds = [...categoryIdsOfRow(row)];
  return {
    streamId,
    name,
    logo: text(row.stream_icon),
    categoryId: categoryIds[0],
    added: text(row.added),
    categoryIds,
    epgChannelId: text(row.epg_channel_id),
    isAdult: yes(row.is_adult),
    resolutions: [describeStream(streamId, name)],
  };
}

/**
 * The shown name is for display, while `groupedTitles` reads the raw one, which still contains the
 * quality and other marks. The container extension is repeated within the version, because joined
 * versions may differ in it.
 */
function describeFilm(row: Row, streamId: number): Api.Film {
  const rawName = text(row.name) ?? '';
  const name = readFilmName(rawName);
  const categoryIds = [...categoryIdsOfRow(row)];
  const containerExtension = text(row.container_extension) ?? 'mp4';
  return {
    streamId,
    name: shownName(name),
    rawName,
    rawNames: [rawName],
    categoryId: categoryIds[0],
    containerExtension,
    logo: text(row.stream_icon),
    backdropUrl: first(row.backdrop_path),
    categoryIds,
    rating: decimal(row.rating),
    added: text(row.added),
    isAdult: yes(row.is_adult),
    tmdbId: readTmdbId(row) ?? undefined,
    resolutions: [{ streamId, ...describeTitleVersion(name), containerExtension }],
  };
}

function describeSeries(row: Row, seriesId: number) {
  const rawName = text(row.name) ?? '';
  const name = readTitleName(rawName);
  const categoryIds = [...categoryIdsOfRow(row)];
  return {
    seriesId,
    name: shownName(name),
    rawName,
    rawNames: [rawName],
    categoryId: categoryIds[0],
    categoryIds,
    ...describeInfo(row),
    lastModified: text(row.last_modified),
    episodeRunTime: text(row.episode_run_time),
    resolutions: [{ seriesId, ...describeTitleVersion(name) }],
  };
}

/**
 * An unknown quality gets an empty label, rank 0 and an extra flag; the flag is absent otherwise.
 */
function describeTitleVersion({ quality, isBackup }: TitleName) {
  const label = quality ?? '';
  const isUnknown = quality === null;
  return {
    quality: label,
    label,
    rank: isUnknown ? 0 : qualityRank(quality),
    isBackup,
    ...(isUnknown && { qualityUnknown: true }),
  };
}

/**
 * Live streams have a ranking of their own, so these ranks are not comparable with those of films
 * and series.
 */
function describeStream(streamId: number, name: string) {
  const { quality, isBackup } = readChannelName(name);
  const label = quality ?? '';
  return { streamId, quality: label, label, rank: quality ? liveQualityRank({ quality }) : 0, isBackup };
}

function describeInfo(info: Row) {
  return {
    cover: text(info.cover),
    backdropUrl: first(info.backdrop_path),
    plot: described(info.plot),
    cast: described(info.cast),
    director: described(info.director),
    genre: described(info.genre),
    releaseDate: text(info.releaseDate ?? info.releasedate),
    rating: decimal(info.rating),
    tmdbId: readTmdbId(info) ?? undefined,
  };
}

function describeFilmDetail(found: Row) {
  const [info, data] = [recordOf(found.info), recordOf(found.movie_data)];
  const { cover: _, ...about } = describeInfo(info);
  // `durationSecs` is left out entirely when it is unknown. A key with the value undefined would
  // overwrite the film database's duration when `withFilmData` spreads these details over it.
  return {
    ...about,
    name: text(data.name ?? info.name) ?? '',
    // Some servers write "00:00:00" when they do not know it.
    duration: /[1-9]/.test(String(info.duration)) ? text(info.duration) : undefined,
    ...(Number(info.duration_secs) > 0 && { durationSecs: whole(info.duration_secs) }),
    posterUrl: text(info.movie_image),
    containerExtension: text(data.container_extension),
    added: text(data.added),
    categoryId: text(data.category_id),
  };
}

function describeSeriesDetail(found: Row) {
  const info = recordOf(found.info);
  const seasons = new Map<number, ReturnType<typeof describeEpisode>[]>();
  for (const [number, row] of seasonEpisodeEntries(found.episodes)) {
    const episode = describeEpisode(row, number);
    // `push` returns the new length, which is at least 1, so the right side runs only for a season
    // that has no list yet.
    if (!seasons.get(number)?.push(episode)) seasons.set(number, [episode]);
  }
  // The numbers are converted so that a season "1" here matches the key 1 of the episodes. Seasons
  // are listed from the episodes found, so one that is only announced here does not appear.
  const names = new Map(
    listOf(found.seasons).map((season) => {
      const { season_number, name } = recordOf(season);
      return [Number(season_number), textOf(name)];
    }),
  );
  return {
    name: text(info.name),
    ...describeInfo(info),
    seasons: Array.from(seasons, ([seasonNumber, episodes]) => ({
      seasonNumber,
      name: names.get(seasonNumber) ?? null,
      episodeCount: episodes.length,
    })),
    episodes: Object.fromEntries(seasons),
  };
}

/**
 * `season` is the number under which the episode was listed and serves when the row names none. A
 * differing number in the row changes this field but not the group in which the episode is
 * returned.
 */
function describeEpisode(row: Row, season: number) {
  const info = recordOf(row.info);
  const video = recordOf(info.video);
  return {
    id: text(row.id) ?? '',
    episodeNum: whole(row.episode_num) ?? 0,
    title: text(row.title) ?? '',
    containerExtension: text(row.container_extension) ?? 'mp4',
    season: whole(row.season) ?? season,
    plot: described(info.plot),
    duration: text(info.duration),
    releaseDate: text(info.releasedate),
    rating: decimal(info.rating),
    movieImage: text(info.movie_image),
    videoWidth: whole(video.width),
    videoHeight: whole(video.height),
  };
}
