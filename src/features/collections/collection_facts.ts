import type { BackendTitle, CuratedList } from '#features/metadata';

type Items = readonly BackendTitle[];

/** Collections are named in French and in English. Every other language gets the English name. */
export const collectionTitle = ({ title, titleEn }: CuratedList, language: string) =>
  language.startsWith('fr') ? title || titleEn : titleEn || title;

export const collectionTags = (collections: readonly CuratedList[]) =>
  [...new Set(collections.flatMap(({ tags }) => tags))].sort();

export function averageCollectionRating(items: Items) {
  const ratings = items.flatMap(({ rating }) => (rating && rating > 0 ? rating : []));
  return ratings.length > 0 ? ratings.reduce((sum, rating) => sum + rating) / ratings.length : null;
}

/** Gold, silver and bronze; nothing from the fourth rank on. */
export const rankMedalColor = (rank: number) => ['#FFD700', '#C0C0C0', '#CD7F32'][rank - 1];
