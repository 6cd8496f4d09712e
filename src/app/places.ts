import type { ComponentType } from 'react';
import type { FeatureDestination, MainTab } from '#core/services/destinations.ts';
import type { TitleLinkKinds } from '#features/catalogue';
import type { SettingsPages, TvSettingsSections } from '#features/settings';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { LinkTarget } from './links/link_target.ts';
import { mergeUnique } from './merge_unique.ts';
import type { Services } from './services.ts';
import type { TvTabs } from './tv/tv_tabs.ts';

/** Where features can be reached. Each file in `places/` declares those of one feature: see README.md. */
export interface Places {
  /** The phone's tabs. They stay mounted, with their state, while another one is shown. */
  tabs?: { readonly [Name in MainTab]?: PhoneTab };
  settings?: SettingsPages;
  /** The pages of the television's rail. */
  tvTabs?: TvTabs;
  tvSettings?: TvSettingsSections;
  /** Buttons of the phone's header. */
  header?: { readonly [Name in HeaderButtonName]?: HeaderButton };
  /**
   * Keyed by link prefix: "pair" for korvello://pair?code=…, "content/live" for korvello://content/live/55.
   */
  links?: Readonly<Record<string, LinkTarget>>;
  /** Destinations that are neither a tab nor a settings page: "pairTv", "discover". */
  others?: { readonly [Name in FeatureDestination]?: OpenPlace };
  /** The pages behind `TitleLinks`. An opener resolves when its page has closed. */
  titleLinks?: {
    readonly [Name in keyof TitleLinkKinds]?: (
      link: TitleLinkKinds[Name],
      services: Services,
    ) => Promise<unknown>;
  };
}
export interface PhoneTab {
  Page: ComponentType;
  /** Drawn over the tab's icon in the bar. */
  Badge?: ComponentType;
  /** In wide windows the page begins at the upper edge, below the frosted header, and not under it. */
  reachesUnderHeader?: true;
  /** Preloads the tab's data while another tab is shown. */
  warmUp?: (services: Services) => void;
}
/** `playlists` is the button that shows the active playlist's name. */
export type HeaderButtonName = 'me' | 'playlists' | 'search' | 'favourites' | 'notifications';
export interface HeaderButton {
  open: OpenPlace;
  Badge?: ComponentType;
}
export type OpenPlace = (screen: Required<ScreenContext>, services: Services) => unknown;

const files = import.meta.glob<Places>('./places/*.tsx', { eager: true, import: 'default' });
function joined<Part extends keyof Places>(part: Part) {
  const byFile = Object.entries(files).map(([file, places]) => [file, places[part]]);
  return mergeUnique(`the ${part} entry`, Object.fromEntries(byFile)) as NonNullable<Places[Part]>;
}

export const allPlaces: Required<Places> = {
  tabs: joined('tabs'),
  settings: joined('settings'),
  tvTabs: joined('tvTabs'),
  tvSettings: joined('tvSettings'),
  header: joined('header'),
  links: joined('links'),
  others: joined('others'),
  titleLinks: joined('titleLinks'),
};
