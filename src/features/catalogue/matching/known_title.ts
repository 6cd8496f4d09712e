import type { KnownTitle } from '#core/titles.ts';
import {
  type CatalogueTitle,
  idOfTitle,
  isSeriesEntry,
  kindOfTitle,
  nameOfTitle,
} from '../stores/title_index.ts';
import { releaseYearOf } from './title_match.ts';

/** The catalogue's entry as the screens of all features know a title. */
export function knownTitle(entry: CatalogueTitle, playlistId: string): KnownTitle {
  const title = nameOfTitle(entry);
  return {
    kind: kindOfTitle(entry),
    tmdbId: entry.tmdbId || null,
    title,
    listedName: title,
    year: releaseYearOf(entry, title),
    posterUrl: isSeriesEntry(entry) ? entry.cover : entry.logo,
    backdropUrl: entry.backdropUrl,
    item: { playlistId, id: String(idOfTitle(entry)) },
  };
}
