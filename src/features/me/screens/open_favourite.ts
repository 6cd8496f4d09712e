import { entryOf } from '#features/catalogue';
import type { FavouriteItem } from '#features/library';
import type { MeServices } from '../me_services.ts';

/** Opens the page of a favourite title or actor. Returns false if nothing identifies it. */
export function openFavouriteItem({ catalogueMatcher, titleLinks }: MeServices, favourite: FavouriteItem) {
  const { tmdbId, title, posterUrl } = favourite;
  if (favourite.kind === 'actor') {
    if (tmdbId) void titleLinks.open('person', { tmdbId, name: title, photoUrl: posterUrl ?? undefined });
    return !!tmdbId;
  }
  const wanted = { ...favourite, isOwn: true };
  const entry = entryOf(catalogueMatcher.find(wanted)) ?? undefined;
  if (!entry && !tmdbId) return false;
  void titleLinks.open('title', { ...wanted, entry });
  return true;
}
