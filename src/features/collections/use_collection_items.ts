import { useCatalogueMatcher } from '#features/catalogue';
import { kindOfItem, type RecommendationItem } from '#features/metadata';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useCollections } from './collection_services.ts';

/** Returns the test for whether the active playlist has an item. The caller renders again when the answer may change. */
export function useMatchRecommendation() {
  const matcher = useCatalogueMatcher();
  return (item: RecommendationItem) =>
    matcher.isInActivePlaylist({
      kind: kindOfItem(item),
      title: item.title,
      tmdbId: item.tmdbId,
      year: item.year,
      isAvailableInPlaylist: item.availability === 'available',
    });
}

export function useOpenCollectionItem() {
  const { titleLinks } = useCollections();
  return (item: RecommendationItem) => {
    lightHaptic();
    void titleLinks.open('title', {
      kind: kindOfItem(item) ?? 'movie',
      title: item.title,
      tmdbId: item.tmdbId ?? undefined,
      year: item.year ?? undefined,
      posterUrl: item.imageUrl ?? undefined,
      item: item.item,
      includesHidden: true,
    });
  };
}
