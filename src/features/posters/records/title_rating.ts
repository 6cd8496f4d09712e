import type { CatalogueTitle } from '#features/catalogue';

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
 * What the pages of a title and the player show, out of 10. A detail without TMDB data repeats the provider's rating,
 * which may be out of 5. `all` is the list that the title belongs to.
 */
export const ratingOfTitle = (
  title: Pick<CatalogueTitle, 'rating'>,
  detail: { readonly rating: number | null } | null | undefined,
  all: readonly CatalogueTitle[],
) =>
  detail?.rating && detail.rating !== title.rating
    ? detail.rating
    : normalisedRating(title.rating, catalogueRatingScale(all));
