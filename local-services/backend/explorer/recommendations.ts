import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { profileListOf, profileOf, type SignedIn } from '../calls.ts';
import { allFound, optional } from '../film_data/film_database.ts';
import {
  type Details,
  distinct,
  type Person,
  type Summary,
  type TitleId,
  titleKey,
} from '../film_data/film_records.ts';
import { isCaughtUp, ProgressRecords, type StoredRow } from '../library/progress_records.ts';
import type { TitleView } from './title_view.ts';

const MOST_SAMPLES = 12;
const MOST_ACTORS = 4;
const LEADING_ROLES = 3;

/** What a profile likes, going by its favourites and what it has watched. */
export interface ProfileTaste {
  watched: Details[];
  samples: Details[];
  /** The keys of all titles that the profile has watched or marked. They are not recommended again. */
  known: ReadonlySet<string>;
  genreIds: number[];
  decades: number[];
  actors: Person[];
}

/** The title that a progress row is about, when the row or the playlist knows its TMDB id. */
export function watchedTitle(view: TitleView, row: StoredRow): TitleId[] {
  const isFilm = !isCaughtUp(row) && row.media_type === 'movie';
  const kind = isFilm ? 'movie' : 'tv';
  const titles = row.playlist_id === view.playlist?.id ? view.matching?.titles : undefined;
  const tmdbId =
    row.tmdb_id ?? titles?.byStreamId(kind, String(isFilm ? row.stream_id : row.series_id))?.tmdbId;
  return tmdbId ? [{ kind, tmdbId }] : [];
}

export async function readProfileTaste(context: Context<SignedIn>, view: TitleView): Promise<ProfileTaste> {
  const idsOf = (list: string) =>
    profileListOf<{ tmdbId?: number }>(context, list).rows.flatMap(({ tmdbId }) => tmdbId ?? []);
  const watchedIds = distinct(
    new ProgressRecords(context.var.household, profileOf(context).id)
      .all()
      .flatMap((row) => watchedTitle(view, row)),
  );
  const films = idsOf('favorite_movies').map((tmdbId): TitleId => ({ kind: 'movie', tmdbId }));
  const series = idsOf('favorite_series').map((tmdbId): TitleId => ({ kind: 'tv', tmdbId }));
  const newest = (titles: TitleId[]) =>
    allFound(titles.slice(0, MOST_SAMPLES).map((id) => view.films.details(id)));
  const [watched, ...favourites] = await Promise.all([newest(watchedIds), newest(films), newest(series)]);
  const samples = distinct([...watched, ...favourites.flat()]);
  const leads = samples.flatMap(({ cast }) => cast.slice(0, LEADING_ROLES).map(({ id }) => id));
  const actorIds = [...new Set([...idsOf('favorite_stars'), ...mostFrequent(leads, 2)])].slice(
    0,
    MOST_ACTORS,
  );
  return {
    watched,
    samples,
    known: new Set([...watchedIds, ...films, ...series].map(titleKey)),
    genreIds: mostFrequent(samples.flatMap(({ genreIds }) => genreIds)).slice(0, 3),
    decades: mostFrequent(samples.flatMap((title) => decadeOf(title) ?? [])).slice(0, 2),
    actors: await allFound(actorIds.map((id) => view.films.person(id))),
  };
}

/** The values that occur at least `least` times, the most frequent first. */
export function mostFrequent<Value>(values: readonly Value[], least = 1) {
  const counts = new Map<Value, number>();
  for (const value of values) counts.set(value, (counts.get(value) ?? 0) + 1);
  return [...counts]
    .filter(([, count]) => count >= least)
    .sort((a, b) => b[1] - a[1])
    .map(([value]) => value);
}

const decadeOf = ({ year }: Summary) => year && year - (year % 10);

export async function allGenreNames({ films }: TitleView) {
  const lists = await allFound([films.genreNames('movie'), films.genreNames('tv')]);
  return new Map(lists.flatMap((names) => [...names]));
}

/**
 * Scores released titles that are new to the profile by actor, genre, decade,
 * availability and rating. Best first.
 */
export function rank(view: TitleView, taste: ProfileTaste, candidates: readonly Summary[]) {
  const today = new Date().toISOString();
  const actorOf = new Map(
    taste.actors.flatMap(({ name, credits }) => credits.map((credit) => [titleKey(credit), name])),
  );
  const wanted = distinct(candidates).filter(
    (title) => !taste.known.has(titleKey(title)) && title.date !== undefined && title.date <= today,
  );
  return view
    .shown(wanted)
    .map((title) => {
      const actor = actorOf.get(titleKey(title));
      const genreId = taste.genreIds.find((id) => title.genreIds.includes(id));
      const decade = taste.decades.find((each) => each === decadeOf(title));
      const score =
        (actor ? 25 : 0) +
        (genreId ? 30 : 0) +
        (decade ? 10 : 0) +
        (view.isAvailable(title) ? 25 : 0) +
        Math.round(title.rating ?? 0);
      return { title, actor, genreId, decade, score };
    })
    .sort((a, b) => b.score - a.score);
}
type Ranked = ReturnType<typeof rank>[number];

/** Empty for a profile that has shown no taste yet. The home then asks it to like a few titles. */
export async function rankForYou(view: TitleView, taste: ProfileTaste) {
  if (taste.known.size + taste.actors.length === 0) return [];
  const { films } = view;
  const similar = await allFound(taste.samples.slice(0, 5).map((title) => films.similar(title)));
  const popular = await Promise.all([films.topRated('movie'), optional(films.topRated('tv'))]);
  const credits = taste.actors.flatMap((actor) => actor.credits.slice(0, 6));
  return rank(view, taste, [...similar.flat(), ...credits, ...popular.flatMap((titles) => titles ?? [])]);
}

export function describeRecommendation(
  view: TitleView,
  genreNames: ReadonlyMap<number, string>,
  ranked: Ranked,
): Api.Recommendation {
  const { title, actor, decade, score } = ranked;
  const genre = genreNames.get(ranked.genreId ?? 0);
  const code = actor
    ? 'favorite_actor'
    : genre && decade
      ? 'genre_decade'
      : genre
        ? 'genre'
        : decade
          ? 'decade'
          : 'popular';
  return {
    ...view.card(title),
    genres: title.genreIds,
    relevanceScore: score,
    basedOn: [actor, genre].filter((name) => name !== undefined),
    reason: { code, genre, decade: decade?.toString(), actor },
    actorName: actor,
  };
}
