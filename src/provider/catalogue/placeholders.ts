import type { KnownTitle } from '#core/titles.ts';
import type { Film, Series } from './records.ts';
import { filmFromJson, seriesFromJson } from './stored_forms.ts';

type Facts = Pick<KnownTitle, 'title' | 'posterUrl' | 'backdropUrl' | 'tmdbId'>;

/** Builds a stand-in for a film that is not in the catalogue. Returns null for an invalid id. */
export const placeholderFilm = (id: number, { title, posterUrl, backdropUrl, tmdbId }: Facts): Film | null =>
  filmFromJson({ streamId: id, name: title, logo: posterUrl, backdropUrl, tmdbId });

export const placeholderSeries = (
  id: number,
  { title, posterUrl, backdropUrl, tmdbId }: Facts,
): Series | null => seriesFromJson({ seriesId: id, name: title, cover: posterUrl, backdropUrl, tmdbId });
