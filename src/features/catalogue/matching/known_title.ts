import type { KnownTitle } from '#core/titles.ts';
import { type CatalogueTitle, nameOfTitle } from '../stores/title_index.ts';
import { releaseYearOf } from './title_match.ts';

/** The catalogue's entry as the screens of all features know a title. */
export function knownTitle(entry: CatalogueTitle, playlistId: string): KnownTitle {
  const title = nameOfTitle(entry);
  return {
    kind: entry.kind,
    tmdbId: entry.tmdbId,
    title,
    listedName: title,
    year: releaseYearOf(entry, title),
    posterUrl: entry.posterUrl,
    backdropUrl: entry.backdropUrl,
    item: { playlistId, id: String(entry.id) },
  };
}
