/*
 * Picks the playlist's visible entry for a title that a hub names, by TMDB id first and then by
 * the keys of its title and original title.
 */
import { parseTitleYear, parseYearLoose } from '#text/title_years.ts';
import { type CatalogueTitle, isSeriesItem } from '../providers/title_index.ts';
import { hasNumbersOf, isTmdbId, type TitleLookups, tmdbIdsConflict } from './title_match.ts';

export type TmdbImageAt = (size: 'w342' | 'w1280', path: string) => string | null;

/** The titles of one kind that a hub is built from. */
export interface HubTitles<Title = CatalogueTitle> {
  readonly lookups: TitleLookups<Title>;
  isVisible(item: Title): boolean;
}

interface WantedTitle {
  readonly tmdbId: number | null;
  readonly title: string;
  readonly titleKey: string;
  readonly originalTitleKey?: string;
  readonly year?: number | null;
}

/** Returns the visible title of the playlist. Unlike `findTitleMatch`, it accepts any year when none is wanted. */
export function matchCatalogTitle<Title extends CatalogueTitle>(
  titles: HubTitles<Title>,
  wanted: WantedTitle,
) {
  const { tmdbId, title, titleKey, originalTitleKey = '', year = null } = wanted;
  const byId = isTmdbId(tmdbId) ? titles.lookups.byTmdbId(tmdbId) : [];
  // Entries with the wanted id settle the matter. If all of them are hidden, the result is null
  // and no name is tried.
  if (byId.length > 0) return byId.find((item) => titles.isVisible(item)) ?? null;
  // A wanted 2020 accepts 2019 to 2021. An entry without a year is compared as if it had the
  // wanted one, so it passes.
  const fits = (item: Title) => {
    if (tmdbIdsConflict(tmdbId, item.tmdbId) || !titles.isVisible(item)) return false;
    return (
      hasNumbersOf(item, title, year) && (year === null || Math.abs(year - (itemYear(item) ?? year)) <= 1)
    );
  };
  const find = (key: string) => titles.lookups.byTitleKey(key).find(fits);
  return find(titleKey) ?? find(originalTitleKey) ?? null;
}

/**
 * A year in the name wins. The release date is consulted for series only.
 */
export const itemYear = (item: CatalogueTitle) =>
  parseTitleYear(item.rawName) ?? (isSeriesItem(item) ? parseYearLoose(item.releaseDate) : null);
