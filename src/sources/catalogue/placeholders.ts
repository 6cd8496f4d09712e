import type { SeriesItem, VodMovie } from './records.ts';
import { seriesItemFromJson, vodMovieFromJson } from './stored_forms.ts';

/** What is remembered of a title that was watched. */
export interface WatchedTitle {
  title: string;
  posterUrl: string | null;
  backdropUrl: string | null;
  tmdbId: number | null;
}

/** Stands for a film that the catalogue does not hold; null for an id that names nothing. */
export const placeholderMovie = (
  streamId: number,
  { title, posterUrl, backdropUrl, tmdbId }: WatchedTitle,
): VodMovie | null => vodMovieFromJson({ streamId, name: title, logo: posterUrl, backdropUrl, tmdbId });

export const placeholderSeries = (
  seriesId: number,
  { title, posterUrl, backdropUrl, tmdbId }: WatchedTitle,
): SeriesItem | null => seriesItemFromJson({ seriesId, name: title, cover: posterUrl, backdropUrl, tmdbId });
