import type { Film, Series } from './records.ts';
import { filmFromJson, seriesFromJson } from './stored_forms.ts';

/** What is remembered of a title that was watched. */
export interface WatchedTitle {
  title: string;
  posterUrl: string | null;
  backdropUrl: string | null;
  tmdbId: number | null;
}

/** Builds a stand-in for a film that is not in the catalogue. Returns null for an invalid id. */
export const placeholderMovie = (
  streamId: number,
  { title, posterUrl, backdropUrl, tmdbId }: WatchedTitle,
): Film | null => filmFromJson({ streamId, name: title, logo: posterUrl, backdropUrl, tmdbId });

export const placeholderSeries = (
  seriesId: number,
  { title, posterUrl, backdropUrl, tmdbId }: WatchedTitle,
): Series | null => seriesFromJson({ seriesId, name: title, cover: posterUrl, backdropUrl, tmdbId });
