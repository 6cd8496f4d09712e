import type { ComponentType } from 'react';

/** The pages of the television's rail, by the index that the rail knows them by. */
export const TV_TABS = ['home', 'search', 'liveTv', 'movies', 'series', 'agenda', 'settings'] as const;
export type TvTabName = (typeof TV_TABS)[number];

export interface TvTab {
  Page: ComponentType<{ isActive: boolean }>;
}
/** The settings are there by themselves, as soon as they have a section. */
export type TvTabs = { readonly [Name in Exclude<TvTabName, 'settings'>]?: TvTab };

/** A playlist without films and series needs no pages for them. */
export const standingTabs = (
  { tvTabs, tvSettings }: { tvTabs: TvTabs; tvSettings: object },
  { hasTitles }: { hasTitles: boolean },
) =>
  TV_TABS.filter((name) => {
    if (name === 'settings') return Object.keys(tvSettings).length > 0;
    return !!tvTabs[name] && (hasTitles || (name !== 'movies' && name !== 'series'));
  });

const MOST_KEPT = 4;
/** Cheap to build anew. */
const GIVEN_UP_FIRST: ReadonlySet<TvTabName> = new Set(['search', 'settings']);

/** The pages that are kept, the one that is shown last. The first page of all always stays. */
export function visitTab(visited: readonly TvTabName[], tab: TvTabName): readonly TvTabName[] {
  const kept = [...visited.filter((other) => other !== tab), tab];
  while (kept.length > MOST_KEPT) {
    const others = kept.slice(0, -1);
    const oldest = others.find((name) => GIVEN_UP_FIRST.has(name)) ?? others.find((name) => name !== 'home');
    kept.splice(kept.indexOf(oldest!), 1);
  }
  return kept;
}
