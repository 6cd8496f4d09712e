/*
 * Holds the tables that the settings screens are built from: the names of the pages, the shape of
 * an entry that a feature registers, the labels, and the order in each layout. There is no
 * behaviour here; the screens look a name up in `SettingsPages` for its content and in
 * `SETTINGS_PAGE_LABELS` for its looks. The type of a name is derived from the side bar list plus
 * four names for links and documents. A new name therefore does not compile until it has labels,
 * and it appears in a layout only if that layout's list contains it.
 */
import type { ParseKeysWithoutVariables } from 'i18next';
import type { ComponentType } from 'react';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { Glyph } from '#kit/theme/app_icon.tsx';

/** The pages of a wide window's side bar, in order. */
export const SIDE_BAR_PAGES = [
  'notifications',
  'language',
  'tvCountry',
  'videoQuality',
  'hiddenCategories',
  'clearHistory',
  'userAgent',
  'autoRefresh',
  'openSubtitles',
  'downloads',
  'playlists',
  'community',
  'account',
  'discover',
  'legal',
  'about',
] as const;
/**
 * The grouped list of a narrow window has rows for the links and documents themselves;
 * 'about' is on the Me screen.
 */
export type SettingsPageName =
  (typeof SIDE_BAR_PAGES)[number] | 'chat' | 'website' | 'privacyPolicy' | 'termsOfUse';

/**
 * The two forms have no tag; callers tell them apart by asking whether `open` or `Page` is a key
 * of the object. An entry should have just one of them: with both, `useChoose` would call `open`
 * and never show the page.
 */
export type SettingsPage =
  | {
      /** The content only. The settings supply the title, the back button and scrolling. */
      Page: ComponentType;
    }
  | {
      /** For an entry that opens something else, such as a document or an external address. */
      open: (screen: Required<ScreenContext>) => unknown;
    };
/** The registered pages. Rows without one are hidden. */
export type SettingsPages = { readonly [Name in SettingsPageName]?: SettingsPage };

/**
 * What a row, a side bar entry and a page header need to draw a name.
 */
interface SettingsPageLabels {
  glyph: Glyph;
  /**
   * A CSS colour, used both as an icon colour and as the custom property `--accent`.
   */
  accent: string;
  /**
   * Limited to keys without variables, because the screens call `t(title)` with nothing to fill
   * in.
   */
  title: ParseKeysWithoutVariables;
  /**
   * Shown in the page header of the wide layout, which leaves the line out if it is missing. The
   * narrow header has the title alone.
   */
  subtitle?: ParseKeysWithoutVariables;
}
/**
 * A full record, unlike `SettingsPages`: each name must have labels whether or not its page is
 * registered, so a lookup needs no check for undefined. Glyphs and accents may repeat, as with
 * `legal` and `termsOfUse`; nothing uses them to identify a page.
 */
export const SETTINGS_PAGE_LABELS: Record<SettingsPageName, SettingsPageLabels> = {
  notifications: {
    glyph: 'notifications',
    accent: '#6366f1',
    title: 'settings.notifications',
    subtitle: 'settings.notificationsSubtitle',
  },
  language: {
    glyph: 'language',
    accent: '#3b82f6',
    title: 'settings.language',
    subtitle: 'settings.languageSubtitle',
  },
  tvCountry: {
    glyph: 'liveTv',
    accent: '#0ea5e9',
    title: 'tvV2.settings.playback.country',
    subtitle: 'tvV2.settings.playback.countryTitle',
  },
  videoQuality: {
    glyph: 'quality',
    accent: '#1e88e5',
    title: 'settings.videoQuality',
    subtitle: 'settings.videoQualitySubtitle',
  },
  hiddenCategories: {
    glyph: 'hiddenCategories',
    accent: '#8b5cf6',
    title: 'settings.hiddenCategories.title',
    subtitle: 'settings.hiddenCategories.subtitle',
  },
  clearHistory: {
    glyph: 'clearHistory',
    accent: '#ef4444',
    title: 'settings.clearHistory.title',
    subtitle: 'settings.clearHistory.subtitle',
  },
  userAgent: {
    glyph: 'userAgent',
    accent: '#10b981',
    title: 'settings.value.userAgentLabel',
    subtitle: 'settings.userAgentSubtitle',
  },
  autoRefresh: {
    glyph: 'autoRefresh',
    accent: '#06b6d4',
    title: 'settings.autoRefresh.title',
    subtitle: 'settings.autoRefresh.subtitle',
  },
  openSubtitles: {
    glyph: 'audioAndSubtitles',
    accent: '#eab308',
    title: 'settings.openSubtitles.title',
    subtitle: 'settings.openSubtitles.subtitle',
  },
  downloads: {
    glyph: 'downloads',
    accent: '#7b61ff',
    title: 'downloads.settingsTitle',
    subtitle: 'downloads.settingsSubtitle',
  },
  playlists: {
    glyph: 'playlistFeatures',
    accent: '#f59e0b',
    title: 'iptvSelector.title',
    subtitle: 'settings.maintenanceSubtitle',
  },
  account: {
    glyph: 'account',
    accent: '#8b7fff',
    title: 'settings.value.accountLabel',
    subtitle: 'settings.accountSubtitle',
  },
  community: {
    glyph: 'community',
    accent: '#22c55e',
    title: 'settings.community',
    subtitle: 'settings.communitySubtitle',
  },
  legal: { glyph: 'legal', accent: '#64748b', title: 'settings.legal', subtitle: 'settings.legalSubtitle' },
  discover: { glyph: 'sparkle', accent: '#ffd166', title: 'discover.title' },
  about: { glyph: 'about', accent: '#64748b', title: 'common.about' },
  chat: { glyph: 'chat', accent: '#5865f2', title: 'community.discord' },
  website: { glyph: 'openOutside', accent: '#22c55e', title: 'community.website' },
  privacyPolicy: { glyph: 'privacyPolicy', accent: '#64748b', title: 'legal.privacyPolicy' },
  termsOfUse: { glyph: 'legal', accent: '#64748b', title: 'legal.termsOfUse' },
};

/**
 * The order here is the order on the screen, for the groups and for the rows in them.
 * `SettingsList` uses the title as the React key of a group, so no two groups may share one. `as
 * const` keeps the literal translation keys, while `satisfies` still checks each title and page
 * name. `community`, `discover`, `legal` and `about` are missing from these groups, so registering
 * them adds no row to the narrow list, only an entry to the side bar.
 */
export const SETTINGS_GROUPS = [
  { title: 'settings.group.sources', pages: ['playlists'] },
  {
    title: 'settings.group.iptv',
    pages: [
      'videoQuality',
      'hiddenCategories',
      'clearHistory',
      'userAgent',
      'autoRefresh',
      'openSubtitles',
      'downloads',
    ],
  },
  { title: 'settings.group.interface', pages: ['language', 'tvCountry'] },
  { title: 'settings.group.alerts', pages: ['notifications'] },
  { title: 'settings.group.account', pages: ['account'] },
  { title: 'settings.group.community', pages: ['chat', 'website'] },
  { title: 'settings.group.other', pages: ['privacyPolicy', 'termsOfUse'] },
] as const satisfies { title: ParseKeysWithoutVariables; pages: SettingsPageName[] }[];
