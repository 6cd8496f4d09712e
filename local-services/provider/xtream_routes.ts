/*
 * Imitates the JSON API of an Xtream panel at one address, where the "action" parameter chooses
 * the answer. A request passes the login, then the account's status, then the refusals that tests
 * switch on, before an action object turns catalogue entries into rows. Long lists are streamed
 * row by row, while categories, details and guides go out as whole JSON values. Many fields vary
 * in type or are left blank for some rows, drawn by the entry's number, so that clients meet the
 * irregularities of real panels. Nothing is kept between requests here; the state lies in the
 * shared provider parts.
 */
import { type Context, Hono } from 'hono';
import { overviewOf } from '../titles/overviews.ts';
import type { Language } from '../words.ts';
import {
  airedSeasons,
  castOf,
  directorOf,
  episodeDate,
  FILM_GENRES,
  pick,
  SERIES_GENRES,
  stillPath,
  type Title,
} from '../world.ts';
import { streamList } from './answers.ts';
import { addedAt, changedAt, episodeAddedAt } from './catalogue/catalogue.ts';
import type { Category } from './catalogue/categories.ts';
import type { FilmStream } from './catalogue/films.ts';
import type { LiveStream } from './catalogue/live.ts';
import type { Quality } from './catalogue/marks.ts';
import { type Episode, episodesOf, type SeriesEntry } from './catalogue/series.ts';
import { type Programme, programmes } from './guide.ts';
import { clockText } from './media/drawn_group.ts';
import { originOf, type ProviderParts, pictureOf, type Troubles } from './provider_parts.ts';
import type { ViewerAccount } from './viewers.ts';

const DAY = 86_400;
const SHORT_GUIDE_PROGRAMMES = 4;
const GUIDE_AHEAD_SECONDS = 2 * DAY;
const SIZES: Record<Quality, { width: number; height: number }> = {
  SD: { width: 640, height: 360 },
  HD: { width: 1280, height: 720 },
  FHD: { width: 1920, height: 1080 },
  '4K': { width: 1920, height: 1080 },
};

/**
 * Whole seconds, as the guide and the API's timestamps count them, not the milliseconds of
 * `Date.now()`.
 */
const now = () => Math.floor(Date.now() / 1000);
/** Some rows deliberately have wrong types, as those of real panels do. */
const loose = (value: number, row: number) => (pick(5, row, 90) === 0 ? String(value) : value);
/**
 * Leaves a value out where the draw for this row gives 0. The caller passes the blank that suits
 * the field: an empty text for ratings, an empty list for backdrops, null for logos.
 */
const maybe = <Value>(value: Value, row: number, none: unknown) => (pick(9, row, 91) === 0 ? none : value);

export function xtreamRoutes(parts: ProviderParts) {
  const answer = async (context: Context) => {
    if (parts.troubles.lacksApi) return context.notFound();
    const form = context.req.method === 'POST' ? await context.req.parseBody() : {};
    // Fields of a posted form win over query parameters of the same name, because they are spread
    // last.
    const asked = { ...context.req.query(), ...form } as Record<string, string | undefined>;
    const viewer = parts.viewers.byPassword(asked.username, asked.password);
    // A wrong login is answered with status 200 and `auth: 0`, so a client has to read the body to
    // notice it.
    if (!viewer) return context.json({ user_info: { auth: 0 } });
    // Without an action this is the login answer. An account that is not active gets it for every
    // action, too: "expired" asking for "get_live_streams" receives its account with `auth: 0`,
    // not a list.
    if (!asked.action || viewer.status !== 'Active') return context.json(accountOf(context, parts, viewer));
    if (isRefused(parts.troubles, asked.action)) return context.text('Forbidden', 403);
    return new XtreamActions(parts).answer(context, asked.action, asked);
  };
  return new Hono().get('/player_api.php', answer).post('/player_api.php', answer);
}

/**
 * Prefixes cover a whole family: "get_vod_" the categories, streams and info of films,
 * "get_series" also "get_series_categories" and "get_series_info". Live and guide actions are
 * never refused here.
 */
const isRefused = ({ refusesFilms, refusesSeries }: Troubles, action: string) =>
  (refusesFilms && action.startsWith('get_vod_')) || (refusesSeries && action.startsWith('get_series'));

function accountOf(context: Context, { clock, viewers }: ProviderParts, viewer: ViewerAccount) {
  const isActive = viewer.status === 'Active';
  // The host and port come from the caller's own request, so the client is sent back to the
  // address it already reached. `port` is an empty text when the address has the default port.
  const { hostname, port } = new URL(originOf(context));
  // Numbers are mostly told as texts. The end of a running account is counted from midnight UTC,
  // so it stays the same all day: at 1,000,000 seconds the day began at 950,400, and 300 days
  // later is 26,870,400. An expired account ended 12 days before the present moment.
  return {
    user_info: {
      username: viewer.username,
      password: viewer.password,
      message: '',
      auth: isActive ? 1 : 0,
      status: viewer.status,
      exp_date: String(viewer.status === 'Expired' ? now() - 12 * DAY : now() - (now() % DAY) + 300 * DAY),
      is_trial: '0',
      active_cons: String(viewers.active(viewer)),
      created_at: '1672531200',
      max_connections: String(viewer.connections),
      allowed_output_formats: ['m3u8', 'ts'],
    },
    server_info: {
      url: hostname,
      port,
      https_port: '',
      server_protocol: 'http',
      rtmp_port: '',
      timezone: clock.zone,
      timestamp_now: now(),
      time_now: clock.text(now()),
    },
  };
}

/**
 * Holds nothing but the parts, so making a new one for each request costs no state.
 */
class XtreamActions {
  readonly #parts: ProviderParts;

  constructor(parts: ProviderParts) {
    this.#parts = parts;
  }

  answer(context: Context, action: string, asked: Record<string, string | undefined>) {
    const { catalogue } = this.#parts;
    // A missing or empty category becomes undefined. For films and series, 0 and text that is not
    // a number also mean no filter, since `!category` is true for them.
    const category = asked.category_id ? Number(asked.category_id) : undefined;
    switch (action) {
      case 'get_live_categories':
        return context.json(catalogue.liveCategories.map(categoryRow));
      case 'get_vod_categories':
        return context.json(catalogue.filmCategories.map(categoryRow));
      case 'get_series_categories':
        return context.json(catalogue.seriesCategories.map(categoryRow));
      case 'get_live_streams':
        // The catalogue has already chosen the category, so each stream it gives is wanted. Films
        // and series are filtered here instead.
        return streamList(rows(catalogue.live(category), () => true, this.#liveRow));
      case 'get_vod_streams':
        return streamList(rows(catalogue.films(), within(category), this.#filmRow));
      case 'get_series':
        return streamList(
          rows(catalogue.series(), (entry) => !category || entry.categoryId === category, this.#seriesRow),
        );
      case 'get_vod_info':
        // A missing id becomes NaN and goes through the same lookup as an unknown one; the method
        // answers with an empty shape when nothing is found.
        return context.json(this.#filmInfo(Number(asked.vod_id)));
      case 'get_series_info':
        return context.json(this.#seriesInfo(Number(asked.series_id)));
      case 'get_short_epg':
        return context.json({ epg_listings: this.#shortGuide(asked) });
      case 'get_simple_data_table':
        return context.json({ epg_listings: this.#wholeGuide(Number(asked.stream_id)) });
      default:
        // Unknown actions get an empty list, not an error.
        return context.json([]);
    }
  }

  /**
   * An arrow function in a field, like the other two row makers, because `rows` calls it detached
   * from the object and `this` must still be right.
   */
  readonly #liveRow = (stream: LiveStream, at: number) => ({
    num: at + 1,
    name: stream.name,
    stream_type: 'live',
    stream_id: loose(this.#parts.catalogue.liveId(stream), stream.number),
    stream_icon: this.#logo(stream),
    epg_channel_id: stream.guideId,
    added: '1672531200',
    is_adult: stream.isAdult ? '1' : '0',
    category_id: String(stream.categoryId),
    category_ids: [stream.categoryId],
    custom_sid: '',
    tv_archive: stream.archiveDays ? 1 : 0,
    direct_source: '',
    tv_archive_duration: loose(stream.archiveDays, stream.number),
  });

  /**
   * `rating` may be a number, a text or empty, while `rating_5based` is always the plain half: 8.4
   * gives 4.2. A film can be in several categories; `category_id` tells the first and
   * `category_ids` all of them.
   */
  readonly #filmRow = (stream: FilmStream, at: number) => {
    const { number, title } = stream;
    return {
      num: at + 1,
      name: stream.name,
      stream_type: 'movie',
      stream_id: loose(this.#parts.catalogue.filmId(stream), number),
      stream_icon: stream.hasPicture ? this.#picture(title.posterPath) : '',
      rating: maybe(loose(title.rating, number), number, ''),
      rating_5based: title.rating / 2,
      tmdb: stream.isAdult ? '' : this.#listedTmdbId(stream),
      added: String(addedAt(title)),
      is_adult: stream.isAdult ? 1 : 0,
      category_id: String(stream.categoryIds[0]),
      category_ids: stream.categoryIds,
      container_extension: stream.container,
      custom_sid: null,
      direct_source: '',
    };
  };

  readonly #seriesRow = (entry: SeriesEntry, at: number) => ({
    num: at + 1,
    series_id: this.#parts.catalogue.seriesId(entry),
    last_modified: String(changedAt(entry.title)),
    category_id: String(entry.categoryId),
    category_ids: [entry.categoryId],
    ...this.#seriesFacts(entry),
  });

  /**
   * Shared by the list and the details of a series, so both draw their gaps with the same entry
   * number and use the same field names.
   */
  #seriesFacts(entry: SeriesEntry) {
    const { name, language, title, number } = entry;
    return {
      name,
      cover: maybe(this.#picture(title.posterPath), number, ''),
      ...this.#people(title, language),
      genre: genresOf(title, language),
      releaseDate: title.releaseDate,
      release_date: title.releaseDate,
      rating: maybe(loose(title.rating, number), number, ''),
      rating_5based: title.rating / 2,
      backdrop_path: maybe([this.#picture(title.backdropPath, 'w1280')], number, []),
      youtube_trailer: '',
      episode_run_time: String(title.runtimeMinutes),
      tmdb: this.#listedTmdbId(entry),
    };
  }

  /** Some rows have none, but no film or series stands in two tiles because of that. */
  #listedTmdbId({ title, number, isRepeated }: FilmStream | SeriesEntry) {
    const tmdbId = String(this.#tmdbId(title));
    // A repeated title keeps its id, which is what lets its entries be joined. The others draw
    // with `number + 1`, apart from the draws for cover and rating, which use `number`.
    return isRepeated ? tmdbId : maybe(tmdbId, number + 1, '');
  }

  #tmdbId({ tmdbId }: Title) {
    const { catalogue, troubles } = this.#parts;
    // Invented names always have ids. Real names have them only with `namesTmdbIds`; otherwise the
    // id is an empty text.
    return troubles.namesTmdbIds || !catalogue.hasRealNames ? tmdbId : '';
  }

  #people(title: Title, language: Language) {
    return {
      plot: overviewOf(title, language),
      cast: castOf(title)
        .map(({ person }) => person.name)
        .join(', '),
      director: directorOf(title).name,
    };
  }

  #filmInfo(id: number) {
    const stream = this.#parts.catalogue.filmById(id);
    // For an unknown film `info` is a list instead of an object, and the name is null.
    if (!stream) return { info: [], movie_data: { name: null } };
    const { title, language, quality, container } = stream;
    // Some films say nothing of their length, as in real lists.
    const seconds = container === 'mkv' ? title.runtimeMinutes * 60 : 0;
    // The id here skips the gaps of the list, so a film whose row has a blank `tmdb` can still
    // tell it in its details. The length is 0 unless the container is mkv: 95 minutes give 5700
    // seconds there. The picture size follows the quality, and "4K" is told as 1920 by 1080.
    return {
      info: {
        name: title.names[language],
        o_name: title.names[title.originalLanguage],
        movie_image: this.#picture(title.posterPath),
        cover_big: this.#picture(title.posterPath),
        backdrop_path: [this.#picture(title.backdropPath, 'w1280')],
        releasedate: title.releaseDate,
        ...this.#people(title, language),
        genre: genresOf(title, language),
        country: title.country,
        rating: String(title.rating),
        tmdb_id: this.#tmdbId(title),
        duration_secs: seconds,
        duration: clockText(seconds),
        video: { codec_name: 'h264', ...SIZES[quality] },
        audio: { codec_name: 'aac', channels: 1 },
        bitrate: 800,
      },
      movie_data: {
        stream_id: id,
        name: stream.name,
        added: String(addedAt(title)),
        category_id: String(stream.categoryIds[0]),
        container_extension: container,
        custom_sid: '',
        direct_source: '',
      },
    };
  }

  #seriesInfo(id: number) {
    const entry = this.#parts.catalogue.seriesById(id);
    if (!entry) return { seasons: [], info: [], episodes: [] };
    // Kept as a list because it is filtered once for every season below.
    const all = [...episodesOf(entry)];
    const { title } = entry;
    const aired = airedSeasons(title);
    // `aired` holds the number of episodes of each season, with season 1 at position 0. Season ids
    // are built from the series id: series 12 has 1200, 1201 and so on, which stay apart from
    // those of series 13 up to 100 seasons.
    const seasons = aired.map((episodes, at) => ({
      air_date: episodeDate(title, at + 1, 1),
      episode_count: episodes,
      id: id * 100 + at,
      name: `Season ${at + 1}`,
      overview: '',
      season_number: at + 1,
      cover: this.#picture(title.posterPath),
    }));
    // One list for each aired season, even if it is empty, so that a position always stands for
    // the season one higher.
    const lists = aired.map((_, at) =>
      all.filter(({ season }) => season === at + 1).map((episode) => this.#episodeRow(episode)),
    );
    // `episodes` has two shapes. Two seasons are usually an object with the keys "1" and "2", but
    // for some entries a list of lists, where season 1 is at index 0. The episodes are complete
    // even when `seasons` is blank, so a client cannot rely on `seasons` to find them.
    return {
      // Some panels leave the seasons out.
      seasons: maybe(seasons, entry.number, []),
      info: { ...this.#seriesFacts(entry), category_id: String(entry.categoryId) },
      // Keys from 1 on without a gap become a plain list in some panels.
      episodes:
        pick(7, entry.number, 92) === 0
          ? lists
          : Object.fromEntries(lists.map((episodes, at) => [String(at + 1), episodes])),
    };
  }

  /**
   * Quality and language belong to the series, not to the episode. The overview is asked for with
   * a number made of season and episode: season 2, episode 3 gives 2 * 20 + 3 = 43.
   */
  #episodeRow(episode: Episode) {
    const { title, quality, language } = episode.series;
    const seconds = title.runtimeMinutes * 60;
    return {
      id: String(this.#parts.catalogue.episodeId(episode)),
      episode_num: loose(episode.episode, episode.number),
      title: episode.name,
      container_extension: 'mkv',
      info: {
        releasedate: episodeDate(title, episode.season, episode.episode),
        plot: overviewOf(title, language, episode.season * 20 + episode.episode),
        duration_secs: seconds,
        duration: clockText(seconds),
        rating: title.rating,
        movie_image: this.#picture(stillPath(title, episode.season, episode.episode)),
        season: String(episode.season),
        video: { codec_name: 'h264', ...SIZES[quality] },
      },
      custom_sid: '',
      added: String(episodeAddedAt(title, episode.season, episode.episode)),
      season: episode.season,
      direct_source: '',
    };
  }

  #shortGuide(asked: Record<string, string | undefined>) {
    const stream = this.#parts.catalogue.liveById(Number(asked.stream_id));
    // No listings for an unknown stream, one without a channel or guide id, or while `hasNoGuide`
    // is on. The check also guarantees the channel that `#listing` takes for granted.
    if (!stream?.channel || !stream.guideId || this.#parts.troubles.hasNoGuide) return [];
    // A limit that is missing, 0 or not a number falls back to 4.
    const most = Number(asked.limit) || SHORT_GUIDE_PROGRAMMES;
    const coming = [...programmes(stream.channel, now(), now() + GUIDE_AHEAD_SECONDS)].slice(0, most);
    return coming.map((programme) => this.#listing(stream, programme));
  }

  #wholeGuide(id: number) {
    const stream = this.#parts.catalogue.liveById(id);
    if (!stream?.channel || !stream.guideId || this.#parts.troubles.hasNoGuide) return [];
    // Goes back as far as the archive does, but at least one day: 7 archive days give 7, none
    // gives 1.
    const oldest = now() - Math.max(1, stream.archiveDays) * DAY;
    // A programme is playing from its start up to, but not including, its stop. One from 1000 to
    // 1600 is no longer playing at 1600 and counts as archived from that second, if the stream has
    // an archive.
    return [...programmes(stream.channel, oldest, now() + GUIDE_AHEAD_SECONDS)].map((programme) => ({
      ...this.#listing(stream, programme),
      now_playing: programme.start <= now() && programme.stop > now() ? 1 : 0,
      has_archive: stream.archiveDays && programme.stop <= now() ? 1 : 0,
    }));
  }

  #logo({ channel, isTidy, number }: LiveStream) {
    const logo = channel ? this.#picture(channel.logoPath) : '';
    // Tidy streams keep their logo. Others may have null, unlike a stream without a channel, whose
    // logo starts as an empty text.
    return isTidy ? logo : maybe(logo, number, null);
  }

  #listing(stream: LiveStream, { start, stop, title, description }: Programme) {
    const { clock } = this.#parts;
    // Titles and descriptions are base64, so clients must decode them. Adding the stream's number
    // to the start gives streams that share a programme different ids: start 1,700,000,000 on
    // stream 12 becomes "1700000012".
    return {
      id: String(start + stream.number),
      epg_id: '1',
      title: Buffer.from(title).toString('base64'),
      lang: stream.channel!.language,
      start: clock.text(start),
      end: clock.text(stop),
      description: Buffer.from(description).toString('base64'),
      channel_id: stream.guideId,
      start_timestamp: String(start),
      stop_timestamp: String(stop),
    };
  }

  #picture(path: string, width?: string) {
    // An undefined width lets the default of `pictureOf` apply, "w500".
    return pictureOf(this.#parts, path, width);
  }
}

function* rows<Entry>(
  entries: Iterable<Entry>,
  isWanted: (entry: Entry) => boolean,
  row: (entry: Entry, at: number) => unknown,
) {
  // Counts only the entries that pass: if the second of three is dropped, the others get 0 and 1,
  // and so `num` 1 and 2 without a gap.
  let at = 0;
  for (const entry of entries) if (isWanted(entry)) yield row(entry, at++);
}

const within = (category: number | undefined) => (stream: FilmStream) =>
  !category || stream.categoryIds.includes(category);
const categoryRow = ({ id, name }: Category) => ({
  category_id: String(id),
  category_name: name,
  parent_id: 0,
});

function genresOf(title: Title, language: Language) {
  // Films and series have separate genre tables, so an id must be looked up in the table of its
  // own kind. An id that the table lacks would throw.
  const genres = title.kind === 'movie' ? FILM_GENRES : SERIES_GENRES;
  return title.genreIds.map((id) => genres[id]![language]).join(', ');
}
