import type { Row } from '../../text/row_values.ts';
import { groupVodStreams } from './group_films.ts';
import { groupSeriesList } from './group_series.ts';
import type { SeriesItem, VodMovie } from './records.ts';

/** For search pools: what a card shows, and nothing that only a detail page needs. */
export const lightMovieList = (rows: readonly Row[]): VodMovie[] =>
  groupVodStreams(rows).map((movie) => ({
    ...movie,
    backdropUrl: null,
    added: null,
    rawName: null,
    rawNames: [],
  }));

export const lightSeriesList = (rows: readonly Row[]): SeriesItem[] =>
  groupSeriesList(rows).map((series) => ({
    ...series,
    plot: null,
    cast: null,
    director: null,
    lastModified: null,
    episodeRunTime: null,
    rawName: null,
    rawNames: [],
  }));
