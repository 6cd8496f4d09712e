import { entryOf } from '#features/catalogue';
import type { RecommendationItem } from '#features/metadata';
import type { MeServices } from '../me_services.ts';

/** Opens the page of a favourite title or actor. Returns false if nothing identifies it. */
export function openFavouriteItem({ catalogueMatcher, titleLinks }: MeServices, item: RecommendationItem) {
  const { title } = item;
  const [tmdbId, year, posterUrl] = [
    item.tmdbId ?? undefined,
    item.year ?? undefined,
    item.imageUrl ?? undefined,
  ];
  if (item.type === 'actor') {
    if (tmdbId) void titleLinks.open('person', { tmdbId, name: title, photoUrl: posterUrl });
    return !!tmdbId;
  }
  const kind = item.type === 'series' ? 'series' : 'movie';
  const wanted = { kind, isOwn: true, tmdbId, title, year, posterUrl } as const;
  const entry = entryOf(catalogueMatcher.find(wanted)) ?? undefined;
  if (!entry && !tmdbId) return false;
  void titleLinks.open('title', { ...wanted, entry });
  return true;
}
