import type { ComponentType } from 'react';

/** The pages of the settings, in the order in which a wide window lists them. */
export type SettingsPageName =
  | 'notifications'
  | 'language'
  | 'videoQuality'
  | 'hiddenCategories'
  | 'clearHistory'
  | 'userAgent'
  | 'autoRefresh'
  | 'openSubtitles'
  | 'downloads'
  | 'playlists'
  | 'account';

export interface SettingsPage {
  /** Only its content: title, way back and scrolling stand around it. */
  Page: ComponentType;
  /** What the row shows at its end: the current choice, a count. A hook of React. */
  useValue?: () => string | undefined;
}
/** Those that stand; the rows of all others stay out. */
export type SettingsPages = { readonly [Name in SettingsPageName]?: SettingsPage };
