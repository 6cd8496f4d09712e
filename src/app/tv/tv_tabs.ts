import type { ComponentType } from 'react';

/** The pages of the television's rail, in the order of the rail's indexes. */
export const TV_TABS = ['home', 'search', 'liveTv', 'movies', 'series', 'agenda', 'settings'] as const;
export type TvTabName = (typeof TV_TABS)[number];

export interface TvTabProps {
  /** How often the remote's search key has been pressed since a tab was last chosen in another way. */
  searchKeyPresses: number;
}
export interface TvTab {
  Page: ComponentType<TvTabProps>;
}
/** The settings tab is added automatically as soon as it has a section. */
export type TvTabs = { readonly [Name in Exclude<TvTabName, 'settings'>]?: TvTab };

/** A playlist without films and series needs no pages for them, and one without dates no agenda. */
export const availableTabs = (
  { tvTabs, tvSettings }: { tvTabs: TvTabs; tvSettings: object },
  { hasTitles, hasAgenda }: { hasTitles: boolean; hasAgenda: boolean },
) =>
  TV_TABS.filter((name) => {
    if (name === 'settings') return Object.keys(tvSettings).length > 0;
    if (name === 'agenda' && !hasAgenda) return false;
    return !!tvTabs[name] && (hasTitles || (name !== 'movies' && name !== 'series'));
  });

const MOST_KEPT = 4;
/** These pages are dropped first, because they are cheap to rebuild. */
const GIVEN_UP_FIRST: ReadonlySet<TvTabName> = new Set(['search', 'settings']);

/** Returns the pages to keep mounted, with the visible one last. The first page visited is always kept. */
export function visitTab(visited: readonly TvTabName[], tab: TvTabName): readonly TvTabName[] {
  const kept = [...visited.filter((other) => other !== tab), tab];
  while (kept.length > MOST_KEPT) {
    const others = kept.slice(0, -1);
    const oldest = others.find((name) => GIVEN_UP_FIRST.has(name)) ?? others.find((name) => name !== 'home');
    kept.splice(kept.indexOf(oldest!), 1);
  }
  return kept;
}
