import { type CatalogueMatcher, entryOf, type TitleLinks } from '#features/catalogue';
import type { BackendTitle } from '#features/metadata';

interface Parts {
  readonly catalogueMatcher: Pick<CatalogueMatcher, 'find'>;
  readonly titleLinks: TitleLinks;
}

/** Opens the page of a favourite. Returns false if the playlist lacks it and film data does not know it either. */
export function openFavouriteTitle({ catalogueMatcher, titleLinks }: Parts, favourite: BackendTitle) {
  const wanted = { ...favourite, isOwn: true };
  const found = catalogueMatcher.find(wanted);
  if (found.status === 'missing' && !favourite.tmdbId) return false;
  void titleLinks.open('title', { ...wanted, entry: entryOf(found) ?? undefined });
  return true;
}
