import type { CatalogueTitle } from '#features/catalogue';

/** Scanning a long list for its scale is too slow for every render. */
const ratingScales = new WeakMap<readonly CatalogueTitle[], 5 | 10>();

/** Some providers rate out of 5. */
export function catalogRatingScale(titles: readonly CatalogueTitle[]) {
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
