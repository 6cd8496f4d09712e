import { type FavouriteItem, openFavouriteTitle } from '#features/library';
import type { MeServices } from '../me_services.ts';

/** Opens the page of a favourite title or actor. Returns false if nothing identifies it. */
export function openFavouriteItem(services: MeServices, favourite: FavouriteItem) {
  if (favourite.kind !== 'actor') return openFavouriteTitle(services, favourite);
  const { tmdbId, title, posterUrl } = favourite;
  if (tmdbId)
    void services.titleLinks.open('person', { tmdbId, name: title, photoUrl: posterUrl ?? undefined });
  return !!tmdbId;
}
