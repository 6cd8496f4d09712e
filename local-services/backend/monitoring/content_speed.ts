import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { DAY_MS, isYoungerThan } from '../../durations.ts';
import { integerOf } from '../../unknown.ts';
import type { SignedIn } from '../calls.ts';
import { PlaylistTitles } from '../explorer/playlist_titles.ts';
import { filmsFor } from '../explorer/title_view.ts';
import type { FilmData } from '../film_data/film_database.ts';
import { distinct, rowsOf, type Summary } from '../film_data/film_records.ts';
import type { Household } from '../household.ts';
import type { BackendParts } from '../parts.ts';
import { findPlaylist, type Playlist } from '../playlists.ts';
import { XtreamServer } from '../provider_clients/xtream_server.ts';
import { Refused } from '../refused.ts';
import { answer, bodyOf, queryOf, routes } from '../routes.ts';

const RECENT_DAYS = 365;
const VALID_MS = DAY_MS;
const IMMEDIATE_DAYS = 3;
const FAST_DAYS = 14;
/** Fewer films than this earn no grade. */
const FEWEST_FILMS = 3;
/** The longest median delay of each grade, in days. */
const GRADES = [
  ['A', 7],
  ['B', 21],
  ['C', 45],
  ['D', 90],
] as const;

type Analysis = ReturnType<typeof analyze> & { analyzedAt: number };
type Candidates = Record<'cinema' | 'streaming', Summary[]>;
/** Returns when a film arrived in the playlist, in seconds since 1970. */
type FindArrival = (film: Summary) => number | undefined;

const keyOf = (playlistId: string) => `playlist/${playlistId}/content-speed`;

/**
 * The days that a film usually takes from its release to this playlist, as far as they have been measured.
 */
export function releaseDelaysOf(household: Household, playlistId: string) {
  const { cinema, streaming } = household.get<Analysis>(keyOf(playlistId))?.delayStats ?? {};
  return { cinema: cinema?.median, streaming: streaming?.median };
}

/**
 * Compares the dates on which popular recent films were released with those on which the provider added them.
 */
export function contentSpeedRoutes(parts: BackendParts) {
  const candidatesFor = (context: Context<SignedIn>) =>
    fetchCandidates(filmsFor(context, parts, requestedPlaylist(context)));

  function requestedPlaylist(context: Context<SignedIn>) {
    const playlist = findPlaylist(context.var.household, context.req.param('id'));
    if (playlist.type !== 'XTREAM') throw new Refused(403, 'Only Xtream servers say when a film was added');
    if (!parts.hasFilmData(playlist))
      throw new Refused(403, 'No film database knows when its films came out');
    return playlist;
  }

  async function answerWithAnalysis(
    context: Context<SignedIn>,
    candidates: Candidates,
    findArrival: FindArrival,
  ) {
    const analysis = { ...analyze(candidates, findArrival), analyzedAt: Date.now() };
    await context.var.household.put(keyOf(requestedPlaylist(context).id), analysis);
    return answer<Api.ContentSpeed>(context, analysis);
  }

  return routes()
    .get('/playlists/:id/content-speed', async (context) => {
      const playlist = requestedPlaylist(context);
      const stored = context.var.household.get<Analysis>(keyOf(playlist.id));
      const stale = !stored || !isYoungerThan(VALID_MS, stored.analyzedAt);
      const isCacheOnly = queryOf(context).cacheOnly === '1';
      if (stored && (isCacheOnly || !stale)) return answer(context, { ...stored, stale });
      if (isCacheOnly) throw new Refused(404, 'No analysis is stored');
      const candidates = await candidatesFor(context);
      return answerWithAnalysis(context, candidates, await readArrivals(playlist));
    })
    .get('/playlists/:id/content-speed/candidates', async (context) => {
      requestedPlaylist(context);
      const { cinema, streaming } = await candidatesFor(context);
      const compact = ({ tmdbId, title, originalTitle, year }: Summary) => ({
        i: tmdbId,
        t: title,
        o: originalTitle,
        y: year,
      });
      return answer(context, { cinema: cinema.map(compact), streaming: streaming.map(compact) });
    })
    .post('/playlists/:id/content-speed', async (context) => {
      requestedPlaylist(context);
      const movies = rowsOf((await bodyOf(context)).movies);
      const arrivals = new Map(movies.map(({ tmdbId, added }) => [tmdbId, integerOf(added)]));
      return answerWithAnalysis(context, await candidatesFor(context), ({ tmdbId }) => arrivals.get(tmdbId));
    });
}

async function fetchCandidates(films: FilmData): Promise<Candidates> {
  const dayOf = (daysAgo: number) => new Date(Date.now() - daysAgo * DAY_MS).toISOString().slice(0, 10);
  const period = { 'primary_release_date.gte': dayOf(RECENT_DAYS), 'primary_release_date.lte': dayOf(0) };
  const [cinema, digital] = await Promise.all([
    films.discover('movie', { ...period, with_release_type: '2|3' }, 5),
    films.discover('movie', { ...period, with_release_type: '4' }, 3),
  ]);
  // Cinema films get a digital release later, so only the rest count as streaming releases.
  const inCinemas = new Set(cinema.map(({ tmdbId }) => tmdbId));
  return {
    cinema: distinct(cinema),
    streaming: distinct(digital).filter(({ tmdbId }) => !inCinemas.has(tmdbId)),
  };
}

async function readArrivals(playlist: Playlist): Promise<FindArrival> {
  const recent = new PlaylistTitles();
  const earliest = (Date.now() - 2 * RECENT_DAYS * DAY_MS) / 1000;
  try {
    for await (const titles of new XtreamServer(playlist).titlesOf('movie'))
      for (const title of titles) if (!title.isAdult && (title.added ?? 0) > earliest) recent.add(title);
  } catch {
    throw new Refused(502, 'The provider did not send its films', { code: 'PROVIDER_REFUSES_SERVER' });
  }
  return (film) => {
    const times = recent.versionsOf(film).flatMap(({ added }) => added ?? []);
    return times.length > 0 ? Math.min(...times) : undefined;
  };
}

function analyze(candidates: Candidates, findArrival: FindArrival) {
  const delaysOf = (films: Summary[]) =>
    films
      .flatMap((film) => {
        const days = Math.floor(
          ((findArrival(film) ?? Number.NaN) * 1000 - Date.parse(film.date ?? '')) / DAY_MS,
        );
        return Number.isNaN(days) ? [] : Math.max(0, days);
      })
      .sort((one, other) => one - other);
  const [cinemaDelays, streamingDelays] = [delaysOf(candidates.cinema), delaysOf(candidates.streaming)];
  const all = [...cinemaDelays, ...streamingDelays].sort((one, other) => one - other);
  if (all.length === 0)
    throw new Refused(404, 'The playlist has no recent films', { code: 'NO_RECENT_MOVIES' });
  const [cinema, streaming] = [describeDelays(cinemaDelays), describeDelays(streamingDelays)];
  const grade = GRADES.find(([, longest]) => quantile(all, 0.5) <= longest)?.[0] ?? 'F';
  return {
    overallRating: all.length < FEWEST_FILMS ? 'N/A' : grade,
    boxOfficeDelay: cinema?.metric.typical,
    streamingDelay: streaming?.metric.typical,
    delayStats: { cinema: cinema?.stats, streaming: streaming?.stats },
    delayMetrics: { cinema: cinema?.metric, streaming: streaming?.metric },
    analysisStats: {
      moviesAnalyzed: all.length,
      cinemaMoviesAnalyzed: cinemaDelays.length,
      streamingMoviesAnalyzed: streamingDelays.length,
      totalContent: all.length,
    },
  };
}

const quantile = (sorted: readonly number[], share: number) =>
  sorted[Math.round((sorted.length - 1) * share)]!;

function describeDelays(sorted: readonly number[]) {
  if (sorted.length === 0) return undefined;
  const at = (share: number) => quantile(sorted, share);
  const rate = (days: number) =>
    `${Math.round((100 * sorted.filter((delay) => delay <= days).length) / sorted.length)}%`;
  return {
    stats: { min: at(0), q1: at(0.25), median: at(0.5), q3: at(0.75), max: at(1) },
    metric: {
      typical: `${at(0.5)}d`,
      worstCase75: `${at(0.75)}d`,
      immediateRate: rate(IMMEDIATE_DAYS),
      fastRate: rate(FAST_DAYS),
    },
  };
}
