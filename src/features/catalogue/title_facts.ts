import type { TFunction } from 'i18next';
import type { TitleKind } from '#core/titles.ts';
import { formatDuration } from '#kit/theme/formats.ts';
import type { FilmDetail } from '#provider/catalogue/film_detail.ts';
import { parseYearLoose } from '#text/title_years.ts';
import { itemYear } from './matching/title_match.ts';
import type { CatalogueTitle } from './stores/title_index.ts';

/**
 * What is known of a title besides its name and synopsis. Null where nothing is known, so
 * that nobody forgets a fact.
 */
export interface KnownFacts {
  readonly kind: TitleKind;
  readonly year: number | null;
  /** Out of 10. */
  readonly rating: number | null;
  /** The length of the film, or of an average episode. */
  readonly minutes: number | null;
  /** The length in the provider's own words, which may say more than `minutes` can. */
  readonly duration: string | null;
  readonly seasonCount: number | null;
  readonly episodeCount: number | null;
  /** Names or TMDB ids. */
  readonly genres: readonly (string | number)[];
  readonly director: string | null;
  readonly quality: string | null;
}

/** The year that the details give, else that of the list. */
export const yearOfTitle = (
  title: CatalogueTitle,
  detail: { readonly releaseDate: string | null } | null | undefined,
) => parseYearLoose(detail?.releaseDate) ?? itemYear(title);

export const genresOf = (detail: { readonly genre: string | null } | null | undefined) =>
  (detail?.genre ?? '').split(/[,/]/).flatMap((genre) => genre.trim() || []);

/** The provider's own text when it gives no seconds. */
export function runtimeLabel(
  t: TFunction,
  detail: Pick<FilmDetail, 'duration' | 'durationSecs'> | null | undefined,
) {
  const seconds = detail?.durationSecs ?? 0;
  return seconds > 0 ? formatDuration(t, Math.floor(seconds / 60)) : (detail?.duration ?? '');
}

/** Reads "1h 30m", "01:52:40", "52:31" or "95" to the nearest minute. */
export function durationMinutesFromText(text: string | null | undefined) {
  const parts = (text ?? '').split(':').map((part) => part.trim());
  const areNumbers = parts.every((part) => /^\d+$/.test(part));
  const [first = 0, second = 0, third = 0] = parts.map(Number);
  if (parts.length > 1) {
    if (!areNumbers) return null;
    return (
      (parts.length === 3 ? first * 60 + second + Number(third > 29) : first + Number(second > 29)) || null
    );
  }
  if (areNumbers) return first > 0 && first < 600 ? first : null;
  const numberBefore = (unit: RegExp) => Number(unit.exec(parts[0]!)?.[1] ?? 0);
  return numberBefore(/(?<!\d)(\d+)\s*h/) * 60 + numberBefore(/(?<!\d)(\d+)\s*m/) || null;
}

/** Scanning a long list for its scale is too slow for every render. */
const ratingScales = new WeakMap<readonly CatalogueTitle[], 5 | 10>();

/** Some providers rate out of 5. */
export function catalogueRatingScale(titles: readonly CatalogueTitle[]) {
  const known = ratingScales.get(titles);
  if (known) return known;
  const hasRatingAbove = (limit: number) => titles.some(({ rating }) => rating !== null && rating > limit);
  const scale = !hasRatingAbove(5) && hasRatingAbove(0) ? 5 : 10;
  ratingScales.set(titles, scale);
  return scale;
}

/** The rating out of 10, or null for an unrated title. */
export const normalisedRating = (rating: number | null, scale: 5 | 10) =>
  rating !== null && rating > 0 ? Math.min(10, (rating * 10) / scale) : null;

/**
 * What the pages of a title and the player show, out of 10. A detail without TMDB data repeats the provider's
 * rating, which may be out of 5. `all` is the list that the title belongs to.
 */
export const ratingOfTitle = (
  title: Pick<CatalogueTitle, 'rating'>,
  detail: { readonly rating: number | null } | null | undefined,
  all: readonly CatalogueTitle[],
) =>
  detail?.rating && detail.rating !== title.rating
    ? detail.rating
    : normalisedRating(title.rating, catalogueRatingScale(all));
