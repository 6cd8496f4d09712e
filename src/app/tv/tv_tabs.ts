import type { ComponentType } from 'react';

/** The pages of the television's rail, by the index that the rail knows them by. */
export const TV_TABS = ['home', 'search', 'liveTv', 'movies', 'series', 'agenda', 'settings'] as const;
export type TvTabName = (typeof TV_TABS)[number];

export interface TvTab {
  Page: ComponentType<{ isActive: boolean }>;
}
export type TvTabs = { readonly [Name in TvTabName]?: TvTab };
