import { type BrowseServices, CategoryIndexCache } from '#features/browse';
import { kindOfTitle, posterOfTitle } from '#features/posters';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends BrowseServices {}
}

export default {
  categoryIndexes: ({ titleArtwork }) =>
    new CategoryIndexCache(
      (title) =>
        (title.tmdbId && titleArtwork.cachedTmdbEntry(title.tmdbId, kindOfTitle(title))) ||
        posterOfTitle(title),
    ),
} satisfies Builders<BrowseServices>;

export const lifeCycle: LifeCycle = {
  resetForProfile: ({ categoryIndexes }) => categoryIndexes.reset(),
};
