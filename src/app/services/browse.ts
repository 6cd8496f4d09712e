import { type BrowseServices, CategoryIndexCache, FilmRows, SeriesRows } from '#features/browse';
import { knownTitle } from '#features/catalogue';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends BrowseServices {}
}

export default {
  categoryIndexes: ({ shownTitles, films }) =>
    new CategoryIndexCache((title) => shownTitles.of(knownTitle(title, films.activePlaylistId ?? ''))),
  titleRows: ({ films, series }) => ({ films: new FilmRows(films), series: new SeriesRows(series) }),
} satisfies Builders<BrowseServices>;

export const lifeCycle: LifeCycle = {
  resetForProfile: ({ categoryIndexes }) => categoryIndexes.reset(),
};
