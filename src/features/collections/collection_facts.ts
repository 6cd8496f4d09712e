import { type BackendTitle, type CuratedList, contentKey } from '#features/metadata';

type Items = readonly BackendTitle[];

/** Collections are named in French and in English. Every other language gets the English name. */
export const collectionTitle = ({ title, titleEn }: CuratedList, language: string) =>
  language.startsWith('fr') ? title || titleEn : titleEn || title;

export const postersOf = (items: Items) => items.flatMap(({ posterUrl }) => posterUrl || []);

/** A later poster, because the first ones are shown next to it. */
export const pickFallbackPoster = ({ items }: CuratedList) => postersOf(items).slice(0, 4).at(-1) ?? null;

export const collectionTags = (collections: readonly CuratedList[]) =>
  [...new Set(collections.flatMap(({ tags }) => tags))].sort();

/** The items that have a poster, each title once. */
export function collectionPosterItems(items: Items) {
  const seen = new Set<string>();
  return items.filter(({ posterUrl, tmdbId, kind }) => {
    if (!posterUrl || !tmdbId) return !!posterUrl;
    const key = contentKey(kind, tmdbId);
    return !seen.has(key) && seen.add(key);
  });
}

export function averageCollectionRating(items: Items) {
  const ratings = items.flatMap(({ rating }) => (rating && rating > 0 ? rating : []));
  return ratings.length > 0 ? ratings.reduce((sum, rating) => sum + rating) / ratings.length : null;
}

/** Gold, silver and bronze; nothing from the fourth rank on. */
export const rankMedalColor = (rank: number) => ['#FFD700', '#C0C0C0', '#CD7F32'][rank - 1];
