import { film, isReleased, pick, series, type Title } from '../world.ts';

/** The demo provider lists about 2,500 films and 68 series. These ranges start well beyond them. */
const CHARTS = {
  movie: { size: 400, describe: film, firstUnlisted: 10_000 },
  tv: { size: 80, describe: series, firstUnlisted: 1000 },
};
/** Every sixth title of the charts is one that the demo playlist lacks. */
const UNLISTED_EVERY = 6;

const charts: Partial<Record<Title['kind'], Title[]>> = {};

/** The titles that lists choose from, the most popular first. */
function chartOf(kind: Title['kind']) {
  const { size, describe, firstUnlisted } = CHARTS[kind];
  charts[kind] ??= Array.from({ length: size }, (_, place) => {
    const unlistedBefore = Math.floor(place / UNLISTED_EVERY);
    return describe(
      (place + 1) % UNLISTED_EVERY === 0 ? firstUnlisted + unlistedBefore : place - unlistedBefore,
    );
  });
  return charts[kind];
}

export const wellKnown = (kind: Title['kind']) => chartOf(kind).filter((title) => isReleased(title));

/** Every third film skips the cinemas. TMDB numbers the types of release. */
export const releaseTypeOf = (filmIndex: number) => (filmIndex % 3 === 0 ? 4 : 3);

/**
 * Applies those filters of TMDB's "discover" that the backend uses. Titles to come need
 * a latest date in the query.
 */
export function discover(kind: Title['kind'], query: Record<string, string | undefined>) {
  const genres = query.with_genres?.split('|').map(Number);
  const unwanted = query.without_genres?.split(',').map(Number) ?? [];
  const platform = Number.parseInt(query.with_watch_providers ?? '', 10);
  const latest = query['primary_release_date.lte'];
  return (latest ? chartOf(kind) : wellKnown(kind)).filter(
    ({ index, genreIds, originalLanguage, releaseDate, runtimeMinutes, seasons }) =>
      (!genres || genres.some((id) => genreIds.includes(id))) &&
      !unwanted.some((id) => genreIds.includes(id)) &&
      originalLanguage === (query.with_original_language ?? originalLanguage) &&
      (!platform || pick(3, index, platform, 80) === 0) &&
      (!query.with_release_type || query.with_release_type.includes(String(releaseTypeOf(index)))) &&
      (query.with_type !== '2' || seasons.length === 1) &&
      releaseDate >= (query['primary_release_date.gte'] ?? '') &&
      releaseDate <= (latest ?? '9') &&
      runtimeMinutes >= Number(query['with_runtime.gte'] ?? 0) &&
      runtimeMinutes <= Number(query['with_runtime.lte'] ?? Number.POSITIVE_INFINITY),
  );
}
