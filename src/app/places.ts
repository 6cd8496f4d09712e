import type { ComponentType } from 'react';
import type { MainTab } from '../core/services/destinations.ts';
import type { SettingsPages } from '../features/settings/index.ts';
import type { ScreenContext } from '../ui/kit/screen_context.ts';
import type { LinkTarget } from './links/link_target.ts';
import type { Services } from './services.ts';

/** Where one feature can be reached. The files in `places/` say it: see README.md. */
export interface Places {
  /** Of the phone; they stay alive, with all their state, while another one is shown. */
  tabs?: { readonly [Name in MainTab]?: PhoneTab };
  settings?: SettingsPages;
  /** Buttons of the phone's header. */
  header?: { readonly [Name in HeaderButtonName]?: HeaderButton };
  /** By the beginning of a link: "pair" for korvello://pair?code=…, "content/live" for korvello://content/live/55. */
  links?: Readonly<Record<string, LinkTarget>>;
}
export interface PhoneTab {
  Page: ComponentType<{ isActive: boolean }>;
  /** Over the icon of its item in the bar. */
  Badge?: ComponentType;
  /** In wide windows the page begins below the header, unless it wants to lie under it. */
  isUnderHeader?: true;
}
/** `playlists` is the name of the playlist, `monitoring` the sign of its health beside it. */
export type HeaderButtonName = 'me' | 'monitoring' | 'playlists' | 'search' | 'favourites' | 'notifications';
export interface HeaderButton {
  open: (screen: Required<ScreenContext>, services: Services) => unknown;
  Badge?: ComponentType;
}

const files = import.meta.glob<Places>('./places/*.tsx', { eager: true, import: 'default' });
const merged = <Part extends keyof Places>(part: Part) =>
  Object.assign({}, ...Object.values(files).map((places) => places[part])) as NonNullable<Places[Part]>;

export const phoneTabs = merged('tabs');
export const settingsPages = merged('settings');
export const headerButtons = merged('header');
export const linkTargets = merged('links');
