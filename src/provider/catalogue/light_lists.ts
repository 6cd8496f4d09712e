import type { Film, Series } from './records.ts';

/** For search pools: what a card shows, and nothing that only a detail page needs. */
export const lightFilm = (film: Film): Film => ({
  ...film,
  backdropUrl: null,
  addedAt: null,
  rawName: null,
  rawNames: [],
});

export const lightSeries = (series: Series): Series => ({
  ...series,
  plot: null,
  cast: null,
  director: null,
  addedAt: null,
  episodeRunTime: null,
  rawName: null,
  rawNames: [],
});
