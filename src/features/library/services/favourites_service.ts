/*
 * Loads, adds and removes favourite titles, actors and teams, and fetches suggestions and search
 * results for them. Answers take one path: a request, the members of its envelope, then a row
 * reader, with rows of unusual shape first renamed to the general form. Changes go through a check
 * that throws if the backend did not accept them. The class keeps no favourites itself, so callers
 * must update their own copy.
 */
import type { i18n } from 'i18next';
import type * as Api from '#api/index.ts';
import type { BackendClient, GetPath, PathFor } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { checkGone, readMembers } from '#core/net/response_envelope.ts';
import { retryTransient } from '#core/net/retry_transient.ts';
import { type Row, requireRows, rowOf } from '#core/read_values.ts';
import type { ArtworkUrls, BackendTitle } from '#features/metadata';
import { Failure } from '#platform/contract.ts';
import { checkAccepted } from './check_accepted.ts';
import {
  type FavouriteActor,
  type FavouriteItem,
  type FavouriteKind,
  readFavouriteActor,
  readFavouriteTitle,
} from './favourite_item.ts';
import { textOf } from './read_fields.ts';
import { readFavouriteTeam, readTeamResult, type TeamResult } from './teams.ts';

/**
 * These are the backend's words for the curated call, where a series is `tv` and an actor is
 * `person`. The other calls use `FavouriteKind`.
 */
export type CuratedKind = 'movie' | 'tv' | 'person';
export interface VodFavourites {
  readonly movie: readonly BackendTitle[];
  readonly series: readonly BackendTitle[];
  readonly actor: readonly FavouriteActor[];
}

/**
 * Counted in UTF-16 units of the query as given. Nothing is trimmed here, so spaces count too.
 */
const SHORTEST_QUERY = 2;
/**
 * The reader follows from the kind that was asked for, not from the `type` in a row, so one answer
 * never mixes actors with titles.
 */
const readerOf = (
  kind: FavouriteKind | CuratedKind,
): ((row: Api.Unread<Api.TitleCard>, urls: ArtworkUrls) => FavouriteItem) =>
  kind === 'actor' || kind === 'person' ? readFavouriteActor : readFavouriteTitle;

/**
 * The backend's favourites and its suggestions for them. Every operation rejects with a
 * `Failure` unless it succeeded.
 */
export class FavouritesService {
  constructor(
    private readonly http: Pick<BackendClient, 'get' | 'post' | 'delete'>,
    private readonly urls: ArtworkUrls,
    private readonly texts: Pick<i18n, 't'>,
  ) {}

  async getVodFavourites(signal?: AbortSignal): Promise<VodFavourites> {
    // Both requests run at once and are retried separately. If either finally fails, the whole
    // call rejects, so a caller never takes half of the favourites for all of them.
    const [{ movies, series }, actor] = await Promise.all([
      retryTransient(() => this.#get('/favorites/vod', signal), signal),
      this.getFavouriteStarItems(signal),
    ]);
    const read = (list: unknown, type: 'movie' | 'series') => {
      const { data }: Api.Unread<Api.FavouriteTitles> = rowOf(list);
      // The spread comes first so that the fields after it win. A series row with `name` "Coast"
      // and `title` "Coast HD" is read as "Coast", and a row without an `id` goes by its TMDB id.
      return this.#readItems(data, readFavouriteTitle, (row: Api.Unread<Api.FavouriteTitle>) => ({
        ...row,
        type,
        id: row.id ?? row.tmdbId,
        title: type === 'series' ? (row.name ?? row.title) : row.title,
        rating: row.vote_average,
      }));
    };
    return { movie: read(movies, 'movie'), series: read(series, 'series'), actor };
  }

  async getFavouriteStarItems(signal?: AbortSignal) {
    const { stars } = await retryTransient(() => this.#get('/favorites/stars', signal), signal);
    // Star rows share almost no field names with titles, so each one is built anew. An actor
    // without a readable type gets the translated word for an artist, in the language in use when
    // the list is read.
    return this.#readItems(stars, readFavouriteActor, (star: Api.Unread<Api.FavouriteStar>) => ({
      id: star.id,
      tmdbId: star.tmdbId,
      title: star.starName,
      posterPath: star.starPhoto,
      overview: textOf(star.starType) ?? this.texts.t('favorites.artist'),
    }));
  }

  /** Never repeats the call by itself: another profile may be active by then. */
  async addVodFavourite(item: FavouriteItem) {
    const { tmdbId, title, posterUrl } = item;
    const picture = posterUrl && this.urls.tmdbPath(posterUrl);
    // A throw in here still reaches the caller as a rejection, because `send` is called inside the
    // async method.
    const send = () => {
      if (item.kind === 'actor')
        return this.http.post('/favorites/stars', {
          starName: title,
          starType: 'ACTOR',
          starPhoto: picture,
          tmdbId,
        });
      // Checked after the branch for actors, so only titles are refused without an id, and before
      // any request is sent.
      if (tmdbId === null) throw new Failure('format', 'a favourite needs its TMDB id');
      const { kind, releaseDate } = item;
      // One body serves both paths: the name and the date are each sent under the field names of
      // films and of series.
      return this.http.post(kind === 'series' ? '/favorites/series' : '/favorites/movies', {
        tmdbId,
        title,
        name: title,
        posterPath: picture,
        releaseDate,
        firstAirDate: releaseDate,
      });
    };
    checkAccepted(await send());
  }

  /** The backend has no call that removes an actor. */
  async removeVodFavourite(tmdbId: number, type: 'movie' | 'series') {
    // Films and series have separate paths, so a wrong `type` would address another title with the
    // same number.
    const path = type === 'series' ? '/favorites/series/:id' : '/favorites/movies/:id';
    checkGone(await this.http.delete(pathTo(path, { id: tmdbId })));
  }

  async getCuratedItems(ids: readonly number[], kind: CuratedKind, signal?: AbortSignal) {
    // With no ids there is nothing to ask for, so no request is made.
    if (ids.length === 0) return [];
    const response = await this.http.post('/favorites/curated', { ids, type: kind }, { signal });
    // The TMDB id doubles as the item's id, and the requested kind replaces any `type` in the row.
    return this.#readItems(readMembers(response).results, readerOf(kind), (row) => ({
      ...row,
      id: row.tmdbId,
      type: kind,
    }));
  }

  async searchVod(query: string, kind: FavouriteKind, signal?: AbortSignal) {
    // A query of one character gives an empty list without a request, so callers need no check of
    // their own.
    if (query.length < SHORTEST_QUERY) return [];
    const { items } = await this.#get(pathTo('/favorites/search/vod', { q: query, type: kind }), signal);
    return this.#readItems(items, readerOf(kind));
  }

  async getTrending(kind: FavouriteKind, signal?: AbortSignal) {
    const { results } = await this.#get(pathTo('/favorites/trending', { type: kind }), signal);
    return this.#readItems(results, readerOf(kind));
  }

  /**
   * Unlike the titles and actors, this list is requested once, without `retryTransient`.
   */
  async getFavouriteTeams(signal?: AbortSignal) {
    return requireRows((await this.#get('/favorites/teams', signal)).teams, readFavouriteTeam);
  }

  /**
   * `id` is taken out of the team because the backend expects it as `externalId`, next to the name
   * of the service that it comes from.
   */
  async addFavouriteTeam({ id, ...team }: TeamResult) {
    const body = { ...team, externalId: id, externalApi: 'thesportsdb' };
    // The caller gets the team as read from the answer, not the one passed in. An answer that
    // cannot be read as a team rejects.
    const added = readFavouriteTeam(readMembers(await this.http.post('/favorites/teams', body)));
    if (!added) throw new Failure('format');
    return added;
  }

  async removeFavouriteTeam(id: string) {
    checkGone(await this.http.delete(pathTo('/favorites/teams/:id', { id })));
  }

  /**
   * Shares its path with `getTrending`, but the rows are teams and need the other reader.
   */
  async getPopularTeams(signal?: AbortSignal) {
    return this.#readTeams(
      (await this.#get(pathTo('/favorites/trending', { type: 'team' }), signal)).results,
      '',
    );
  }

  async searchFavouriteTeams(query: string, signal?: AbortSignal) {
    if (query.length < SHORTEST_QUERY) return [];
    const { teams } = await this.#get(pathTo('/favorites/search/teams', { q: query }), signal);
    return this.#readTeams(teams, this.texts.t('common.unknownLeague'));
  }

  /**
   * The template type ties `path` to the known GET paths, and the members come back unread, so
   * each caller must validate them.
   */
  async #get<Template extends GetPath>(path: PathFor<Template>, signal?: AbortSignal) {
    return readMembers(await this.http.get(path, { signal }));
  }

  /** `reshape` gives a row the field names of the general form. */
  #readItems<Item extends FavouriteItem>(
    rows: unknown,
    read: (row: Api.Unread<Api.TitleCard>, urls: ArtworkUrls) => Item,
    reshape: (row: Row) => Api.Unread<Api.TitleCard> = (row) => row,
  ) {
    // A row needs a title or a TMDB id to become an item. One with id 9 and no title is kept,
    // while one with neither yields null.
    return requireRows(rows, (row) => {
      const item = read(reshape(row), this.urls);
      return item.title || item.tmdbId ? item : null;
    });
  }

  /**
   * The text for an unknown team is translated on each call, so it follows a change of language.
   */
  #readTeams(rows: unknown, league: string) {
    return requireRows(rows, (row) =>
      readTeamResult(row, { team: this.texts.t('common.unknownTeam'), league }),
    );
  }
}
