import type { TitleLink } from '#features/catalogue';
import {
  kindOfItem,
  type Recommendation,
  type RecommendationItem,
  type TrendingItem,
} from '#features/metadata';
import { useHome } from '../home_services.ts';

/** Opens the titles of the feed's rails. The rail's name and the position are reported for the recommendations. */
export function useOpenFromRail() {
  const { titleLinks } = useHome();
  const open = (link: TitleLink, name: string, position: number) =>
    void titleLinks.open('title', { ...link, includesHidden: true, rail: { name, position } });
  return {
    openRecommendation: (
      item: Recommendation,
      position: number,
      rail: 'for_you' | 'actors' | 'because_watched',
    ) => open({ ...factsOf(item), item: item.item, kind: item.kind }, rail, position),
    openFeatured: (item: RecommendationItem, position: number) =>
      open(
        {
          ...factsOf(item),
          item: item.item,
          kind: kindOfItem(item) ?? 'movie',
          itemId: item.tmdbId ? undefined : item.id,
          genres: item.genres,
          estimatedArrival: item.estimatedArrival ?? undefined,
        },
        'trending',
        position,
      ),
    openCommunityTitle: (item: TrendingItem, position: number) =>
      open({ ...factsOf(item), kind: item.kind }, 'live_popular', position),
  };
}

const factsOf = (item: Recommendation | RecommendationItem | TrendingItem) => ({
  title: item.title,
  tmdbId: item.tmdbId || undefined,
  posterUrl: item.imageUrl ?? undefined,
  year: item.year ?? undefined,
  rating: item.rating ?? undefined,
  overview: item.overview ?? undefined,
});
