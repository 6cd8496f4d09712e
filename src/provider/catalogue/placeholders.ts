import type { SeriesItem, VodMovie } from './records.ts';
import { seriesItemFromJson, vodMovieFromJson } from './stored_forms.ts';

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
): VodMovie | null => vodMovieFromJson({ streamId, name: title, logo: posterUrl, backdropUrl, tmdbId });

export const placeholderSeries = (
  seriesId: number,
  { title, posterUrl, backdropUrl, tmdbId }: WatchedTitle,
): SeriesItem | null => seriesItemFromJson({ seriesId, name: title, cover: posterUrl, backdropUrl, tmdbId });
