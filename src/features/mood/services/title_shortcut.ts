import type { TitleKind } from '#core/titles.ts';
import { type CatalogueServices, entryOf, knownTitle, type Titles, titlesOf } from '#features/catalogue';
import { type BackendTitle, backendTitle, type MetadataServices } from '#features/metadata';
import { titleMatchKey } from '#text/title_keys.ts';

const MOST_WORDS = 4;
const SHORTEST_KEY = 6;
/** Keys are costly, so only this many names that contain the wish's first word get one. */
const MOST_CANDIDATES = 300;

export const looksLikeTitle = (text: string) =>
  text.trim().split(/\s+/).length <= MOST_WORDS && titleMatchKey(text).length >= SHORTEST_KEY;

/** The playlist's film or series whose title is the wish, or begins with its words. A wish asks for none for adults. */
export function findTitleShortcut(
  {
    films,
    series,
    catalogueMatcher,
    shownTitles,
  }: Pick<CatalogueServices, 'films' | 'series' | 'catalogueMatcher'> & Pick<MetadataServices, 'shownTitles'>,
  wish: string,
): BackendTitle | null {
  if (!looksLikeTitle(wish)) return null;
  const key = titleMatchKey(wish);
  const firstWord = new RegExp(/[\p{L}\p{N}]+/u.exec(wish)?.[0] ?? '', 'i');
  const findNamed = (kind: TitleKind) => {
    const titles: Titles = titlesOf({ films, series }, kind);
    const found = entryOf(catalogueMatcher.find({ kind, title: wish }));
    return found && !titles.isForAdults(found) ? found : null;
  };
  const findByBeginning = <Title extends { name: string }>(list: {
    visibleItems(): readonly Title[];
    isForAdults(title: Title): boolean;
  }) =>
    list
      .visibleItems()
      .filter((title) => firstWord.test(title.name) && !list.isForAdults(title))
      .slice(0, MOST_CANDIDATES)
      .find(({ name }) => `${titleMatchKey(name)} `.startsWith(`${key} `));
  const title =
    findNamed('movie') ?? findNamed('series') ?? findByBeginning(films) ?? findByBeginning(series);
  if (!title || title.id <= 0) return null;
  const known = knownTitle(title, films.activePlaylistId ?? '');
  const { name, posterUrl } = shownTitles.of(known, 'w500');
  return backendTitle({
    ...known,
    id: '',
    tmdbId: shownTitles.tmdbIdOf(known),
    title: name,
    posterUrl,
    isAvailableInPlaylist: true,
  });
}
