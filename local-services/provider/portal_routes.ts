import { randomBytes } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { getCookie } from 'hono/cookie';
import { overviewOf } from '../titles/overviews.ts';
import { airedSeasons } from '../world.ts';
import { listText, streamText } from './answers.ts';
import { addedAt, changedAt } from './catalogue/catalogue.ts';
import { ADULT_FILMS, type Category, MORE_ADULT_FILMS } from './catalogue/categories.ts';
import type { FilmStream } from './catalogue/films.ts';
import { ADULT_CHANNELS } from './catalogue/live.ts';
import { episodesOf } from './catalogue/series.ts';
import type { Media } from './media_routes.ts';
import { PortalGuide } from './portal_guide.ts';
import { originOf, type ProviderParts, pictureOf } from './provider_parts.ts';
import type { ViewerAccount } from './viewers.ts';

/** One of the endpoints that clients try. */
const PORTAL = '/stalker_portal/server/load.php';
const PAGE_ITEMS = 14;
const KEPT_LISTS = 20;
/** Every third channel has no address of its own: a link has to be made each time. */
const LINKED_EVERY = 3;
const LOST_EVERY = 7;

type Kind = 'live' | 'films' | 'series';
type Titled = Pick<FilmStream, 'name' | 'title'>;
type Query = Record<string, string | undefined>;

const ORDERS: Record<string, ((one: Titled, other: Titled) => number) | undefined> = {
  name: (one, other) => one.name.localeCompare(other.name),
  rating: (one, other) => other.title.rating - one.title.rating,
};

/** The interface for set-top boxes: they are known by their MAC address and carry a token that can end. */
export class Portal {
  readonly #parts: ProviderParts;
  readonly #media: Media;
  readonly #guide: PortalGuide;
  readonly #tokens = new Map<string, ViewerAccount>();
  /** The key of each viewer's newest link, where only that one is honoured. */
  readonly #newestLinks = new Map<ViewerAccount, string>();
  #answers = 0;
  /** Caches the stream numbers of each category. Otherwise every page would scan all streams. */
  readonly #lists = new Map<string, number[]>();

  constructor(parts: ProviderParts, media: Media) {
    this.#parts = parts;
    this.#media = media;
    this.#guide = new PortalGuide(parts);
  }

  /** Invalidates all tokens and stream links, so that every set-top box has to repeat the handshake. */
  endTokens() {
    this.#tokens.clear();
    this.#newestLinks.clear();
  }

  routes() {
    return new Hono()
      .get(PORTAL, (context) => this.#answer(context))
      .get('/play/live.php', (context) => {
        const { stream = '', play_token = '' } = context.req.query();
        return this.#media.live(context, this.#ownerOf(play_token), stream);
      })
      .get('/play/:token/:kind/:file', (context) => {
        const { token, kind, file } = context.req.param();
        const viewer = this.#ownerOf(token);
        if (kind === 'movie') return this.#media.film(context, viewer, file);
        if (kind === 'series') return this.#media.episode(context, viewer, file);
        return this.#media.live(context, viewer, file);
      });
  }

  #answer(context: Context) {
    const query: Query = context.req.query();
    const viewer = this.#parts.viewers.byMac(macOf(context));
    if (query.action === 'handshake') {
      if (this.#parts.troubles.hasOneTokenPerBox)
        for (const [token, owner] of this.#tokens) if (owner === viewer) this.#tokens.delete(token);
      const token = randomBytes(16).toString('hex').toUpperCase();
      if (viewer) this.#tokens.set(token, viewer);
      return context.json({ js: { token, random: randomBytes(20).toString('hex') } });
    }
    if (!viewer) return context.json({ js: unknownDevice(query) });
    const token = /^Bearer (\w+)$/.exec(context.req.header('Authorization') ?? '')?.[1] ?? '';
    const isKnown = viewer.status === 'Active' && this.#tokens.get(token) === viewer;
    // With status 200, as if all were well.
    if (!isKnown || this.#refuses(query)) return context.text('Authorization failed.');
    if (this.#parts.troubles.losesAnswers && ++this.#answers % LOST_EVERY === 0) {
      const isLost = this.#answers % (2 * LOST_EVERY) === 0;
      return isLost ? context.text('Bad gateway', 502) : context.json({ js: { total_items: 0, data: [] } });
    }
    if (query.action === 'get_profile') {
      if (this.#parts.troubles.wantsLogin) return context.json({ js: { status: 2, msg: '' } });
      return context.json({ js: { id: 1, name: viewer.username, mac: viewer.mac, status: 0, blocked: '0' } });
    }
    if (query.action === 'create_link')
      return context.json({ js: this.#link(originOf(context), this.#linkKey(viewer, token), query) });
    if (query.action === 'get_ordered_list') return context.json({ js: this.#page(context, viewer, query) });
    if (query.action === 'get_short_epg') return context.json({ js: this.#guide.next(query) });
    if (query.action === 'get_simple_data_table')
      return context.json({ js: this.#guide.page(query, zoneOf(context)) });
    return this.#wholeLists(context, viewer, query);
  }

  #refuses({ type, action }: Query) {
    const { refusesFilms, refusesSeries } = this.#parts.troubles;
    const isList = action === 'get_categories' || action === 'get_ordered_list';
    return isList && ((refusesFilms && type === 'vod') || (refusesSeries && type === 'series'));
  }

  #wholeLists(context: Context, viewer: ViewerAccount, { type, action, period }: Query) {
    const { filmsHoldSeries } = this.#parts.troubles;
    const { liveCategories, filmCategories, seriesCategories } = this.#parts.catalogue;
    switch (`${type} ${action}`) {
      case 'itv get_genres':
        return context.json({ js: genres(liveCategories) });
      case 'vod get_categories':
        return context.json({
          js: genres([...filmCategories, ...(filmsHoldSeries ? seriesCategories : [])]),
        });
      case 'series get_categories':
        return context.json({ js: filmsHoldSeries ? [] : genres(seriesCategories) });
      case 'itv get_all_channels':
        return streamText(this.#allChannels(originOf(context), viewer), 'text/javascript;charset=UTF-8');
      case 'itv get_epg_info':
        return streamText(this.#guide.whole(Number(period) || 1), 'text/javascript;charset=UTF-8');
      default:
        return context.json({ js: true });
    }
  }

  *#allChannels(origin: string, viewer: ViewerAccount) {
    const { catalogue, troubles } = this.#parts;
    const isListed = (id: number) => !troubles.hidesAdultChannels || !catalogue.liveById(id)?.isAdult;
    const ids = this.#ids('live', undefined).filter(isListed);
    yield `{"js":{"total_items":${ids.length},"max_page_items":${PAGE_ITEMS},"data":`;
    yield* listText(this.#rows('live', ids, origin, viewer));
    yield '}}';
  }

  #page(context: Context, viewer: ViewerAccount, query: Query) {
    const seriesId = Number.parseInt(query.movie_id ?? '', 10);
    if (seriesId) return this.#seasons(seriesId);
    const category = Number(query.type === 'itv' ? query.genre : query.category) || undefined;
    const titles =
      query.type === 'series' || this.#parts.catalogue.seriesCategories.some(({ id }) => id === category)
        ? 'series'
        : 'films';
    const kind = query.type === 'itv' ? 'live' : titles;
    const ids = this.#ids(kind, category, query.sortby).filter((id) => this.#isNamed(kind, id, query.search));
    const first = (Math.max(1, Number(query.p) || 1) - 1) * PAGE_ITEMS;
    const data = [...this.#rows(kind, ids.slice(first, first + PAGE_ITEMS), originOf(context), viewer)];
    return { total_items: ids.length, max_page_items: PAGE_ITEMS, selected_item: 0, cur_page: 0, data };
  }

  #isNamed(kind: Kind, id: number, part = '') {
    if (!part || kind === 'live') return true;
    const { catalogue } = this.#parts;
    const { name } = (kind === 'films' ? catalogue.filmById(id) : catalogue.seriesById(id))!;
    return name.toLowerCase().includes(part.toLowerCase());
  }

  /** Titles can be sorted by "name" and "rating". Any other order is that of the catalogue. */
  #ids(kind: Kind, category: number | undefined, sortby = '') {
    const { catalogue } = this.#parts;
    const order = kind === 'live' ? undefined : ORDERS[sortby];
    const key = `${kind} ${category} ${order && sortby} ${catalogue.version}`;
    let ids = this.#lists.get(key);
    if (!ids) {
      ids = [];
      if (kind === 'live') for (const stream of catalogue.live(category)) ids.push(catalogue.liveId(stream));
      if (kind === 'films') {
        for (const stream of catalogue.films()) {
          if (!category || stream.categoryIds.includes(category)) ids.push(catalogue.filmId(stream));
        }
      }
      if (kind === 'series') {
        for (const entry of catalogue.series()) {
          if (!category || entry.categoryId === category) ids.push(catalogue.seriesId(entry));
        }
      }
      if (order) {
        const entryOf = (id: number) =>
          (kind === 'films' ? catalogue.filmById(id) : catalogue.seriesById(id))!;
        const entries = ids.map((id) => ({ id, ...entryOf(id) }));
        ids = entries.sort(order).map(({ id }) => id);
      }
      this.#lists.set(key, ids);
      if (this.#lists.size > KEPT_LISTS) this.#lists.delete(this.#lists.keys().next().value!);
    }
    return ids;
  }

  *#rows(kind: Kind, ids: number[], origin: string, viewer: ViewerAccount) {
    for (const id of ids) {
      if (kind === 'live') yield this.#liveRow(id, origin, viewer);
      else yield kind === 'films' ? this.#filmRow(id) : this.#seriesRow(id);
    }
  }

  #liveRow(id: number, origin: string, { username, password }: ViewerAccount) {
    const stream = this.#parts.catalogue.liveById(id)!;
    const { linksByNumber } = this.#parts.troubles;
    const isLinked = linksByNumber || id % LINKED_EVERY === 0;
    const linked = linksByNumber
      ? `ffmpeg ${origin}/play/live.php?stream=${id}&extension=ts`
      : `ffrt http://localhost/ch/${id}_`;
    return {
      id: String(id),
      name: stream.name,
      number: String(stream.number),
      censored: stream.isAdult ? 1 : 0,
      cmd: isLinked ? linked : `ffmpeg ${origin}/live/${username}/${password}/${id}.ts`,
      use_http_tmp_link: isLinked ? 1 : 0,
      tv_genre_id: String(stream.categoryId),
      xmltv_id: stream.guideId ?? '',
      logo: stream.channel ? pictureOf(this.#parts, stream.channel.logoPath) : '',
      enable_tv_archive: stream.archiveDays ? 1 : 0,
    };
  }

  #filmRow(id: number) {
    const { name, title, language, categoryIds, isAdult, hasPicture } = this.#parts.catalogue.filmById(id)!;
    return {
      id: String(id),
      name,
      screenshot_uri: hasPicture ? pictureOf(this.#parts, title.posterPath) : '',
      category_id: String(categoryIds[0]),
      rating_imdb: String(title.rating),
      added: dateText(addedAt(title)),
      year: title.releaseDate,
      description: overviewOf(title, language),
      director: 'N/A',
      time: String(title.runtimeMinutes),
      censored: isAdult ? 1 : 0,
      cmd: `/media/${id}.mpg`,
      series: [],
      is_series: 0,
    };
  }

  #seriesRow(id: number) {
    const { name, title, categoryId } = this.#parts.catalogue.seriesById(id)!;
    return {
      id: `${id}:${id}`,
      name,
      screenshot_uri: pictureOf(this.#parts, title.posterPath),
      category_id: String(categoryId),
      rating_imdb: String(title.rating),
      added: dateText(changedAt(title)),
      year: title.releaseDate,
      censored: 0,
      cmd: '',
      series: [],
      is_series: 1,
    };
  }

  #seasons(id: number) {
    const entry = this.#parts.catalogue.seriesById(id);
    const data = (entry ? airedSeasons(entry.title) : []).map((episodes, at) => ({
      id: `${id}:${at + 1}`,
      name: `Season ${at + 1}`,
      description: overviewOf(entry!.title, entry!.language),
      cmd: `/media/season_${id}_${at + 1}.mpg`,
      series: Array.from({ length: episodes }, (_, episode) => episode + 1),
    }));
    return { total_items: data.length, max_page_items: PAGE_ITEMS, selected_item: 0, cur_page: 0, data };
  }

  #linkKey(viewer: ViewerAccount, token: string) {
    if (!this.#parts.troubles.hasOneLinkPerBox) return token;
    const key = randomBytes(16).toString('hex');
    this.#newestLinks.set(viewer, key);
    return key;
  }

  #ownerOf(linkKey: string) {
    if (!this.#parts.troubles.hasOneLinkPerBox) return this.#tokens.get(linkKey);
    return [...this.#newestLinks].find(([, newest]) => newest === linkKey)?.[0];
  }

  #link(origin: string, key: string, { type, cmd = '', series }: Query) {
    const { catalogue } = this.#parts;
    const link = (path: string, folder = `${key}/`) => ({
      id: '1',
      cmd: `ffmpeg ${origin}/play/${folder}${path}`,
      error: '',
    });
    const [, seriesId, season] = /season_(\d+)_(\d+)/.exec(cmd) ?? [];
    if (seriesId) {
      const entry = catalogue.seriesById(Number(seriesId));
      const isWanted = (one: { season: number; episode: number }) =>
        one.season === Number(season) && one.episode === Number(series);
      const episode = entry && [...episodesOf(entry)].find(isWanted);
      return episode ? link(`series/${catalogue.episodeId(episode)}.mkv`) : NOTHING;
    }
    if (type === 'itv' && this.#parts.troubles.linksByNumber) {
      const [, number = ''] = /^ffmpeg http:\/\/localhost\/ch\/(\d+)_$/.exec(cmd) ?? [];
      return link(`live.php?stream=${number}&extension=ts&play_token=${key}`, '');
    }
    const id = Number(/(\d+)(?:_|\.\w+)$/.exec(cmd)?.[1]);
    if (type === 'itv') return catalogue.liveById(id)?.channel ? link(`live/${id}.ts`) : NOTHING;
    const film = catalogue.filmById(id);
    return film ? link(`movie/${id}.${film.container}`) : NOTHING;
  }
}

/** Portals greet every device with a token, and give those that they do not know an empty playlist. */
const unknownDevice = ({ action }: Query) =>
  action === 'get_profile'
    ? { id: null, status: 1, msg: 'Device not found' }
    : { total_items: 0, max_page_items: PAGE_ITEMS, data: [] };

const NOTHING = { id: 0, cmd: '', error: 'nothing_to_play' };
const macOf = (context: Context) => getCookie(context, 'mac') ?? '';
/** Set-top boxes say where they stand, and their days begin there. */
const zoneOf = (context: Context) => getCookie(context, 'timezone');
const dateText = (seconds: number) => new Date(seconds * 1000).toISOString().slice(0, 19).replace('T', ' ');

const FOR_ADULTS = [ADULT_CHANNELS, ADULT_FILMS, MORE_ADULT_FILMS];
const genres = (categories: readonly Category[]) => [
  { id: '*', title: 'All', alias: 'all', censored: 0 },
  ...categories.map(({ id, name }) => ({
    id: String(id),
    title: name,
    alias: name.toLowerCase(),
    censored: FOR_ADULTS.includes(id) ? 1 : 0,
  })),
];
