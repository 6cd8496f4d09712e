import {
  type CatalogueMatcher,
  type CatalogueServices,
  entryOf,
  type WantedTitle,
} from '#features/catalogue';
import type { ShownTitles, TmdbClient, TmdbListItem } from '#features/metadata';
import { titleLookupKey } from '#text/title_keys.ts';
import type { FoundEntry } from './search_hits.ts';

export interface OtherNamesParts extends Pick<CatalogueServices, 'films' | 'series'> {
  readonly tmdb: Pick<TmdbClient, 'searchTitles'>;
  readonly catalogueMatcher: Pick<CatalogueMatcher, 'find' | 'learnNames'>;
  readonly shownTitles: Pick<ShownTitles, 'learn'>;
}

/** A title that a search at TMDB has found. The playlist may call it something else, or lack it. */
export type TmdbHit = TmdbListItem & Pick<WantedTitle, 'translations'>;

/**
 * Asks film data which titles a text names. The playlist's own languages are asked only when it has none of
 * these titles, which happens in lists without TMDB ids: they may call "Inside Out" by its French name. If
 * even that finds none, all names of the first title are asked for.
 */
export async function searchOtherNames(parts: OtherNamesParts, text: string): Promise<readonly TmdbHit[]> {
  const { tmdb, films, series, shownTitles } = parts;
  const found = (await tmdb.searchTitles(text)) ?? [];
  shownTitles.learn(found);
  if (found.length === 0 || listedAmong(parts, found).length > 0) return found;
  const languages = [...new Set([...films.index.otherLanguages, ...series.index.otherLanguages])];
  const named = await Promise.all(languages.map((language) => tmdb.searchTitles(text, language)));
  const translated = found.map(({ kind, tmdbId, ...title }) => {
    const translations = languages.flatMap((language, at) => {
      const twin = named[at]?.find((other) => other.kind === kind && other.tmdbId === tmdbId);
      return twin ? [{ language, title: twin.title, key: titleLookupKey(twin.title) }] : [];
    });
    return { ...title, kind, tmdbId, translations };
  });
  const [first] = found as [TmdbListItem];
  if (listedAmong(parts, translated).length === 0)
    await parts.catalogueMatcher.learnNames(first.kind, first.tmdbId);
  return translated;
}

/** The titles that the playlist has. */
export const listedAmong = (
  { catalogueMatcher }: Pick<OtherNamesParts, 'catalogueMatcher'>,
  titles: readonly TmdbHit[],
): FoundEntry[] =>
  titles.flatMap((named) => {
    const entry = entryOf(catalogueMatcher.find(named));
    const names = [named.title, named.originalTitle].filter((name) => name !== null);
    return entry ? [{ entry, names }] : [];
  });
