import type { ParseKeysWithoutVariables } from 'i18next';
import type { ComponentType } from 'react';

/** In display order. */
export const TV_SETTINGS_SECTION_NAMES = [
  'playlist',
  'account',
  'playback',
  'categories',
  'discover',
  'help',
] as const;
export type TvSettingsSectionName = (typeof TV_SETTINGS_SECTION_NAMES)[number];

export interface TvSettingsSection {
  /** The content only. The settings supply the list of sections, scrolling and key hints. */
  Panel: ComponentType;
}
/** The registered sections. The others are hidden. */
export type TvSettingsSections = { readonly [Name in TvSettingsSectionName]?: TvSettingsSection };

interface SectionLabels {
  title: ParseKeysWithoutVariables;
  /** The key hints shown below the panel. */
  hints: readonly { key: '◀' | '▲' | 'OK'; action: ParseKeysWithoutVariables }[];
}
const TO_SECTIONS = { key: '◀', action: 'tvV2.settings.hint.sections' } as const;
export const TV_SETTINGS_SECTION_LABELS: Record<TvSettingsSectionName, SectionLabels> = {
  playlist: {
    title: 'iptvSelector.title',
    hints: [{ key: 'OK', action: 'tvV2.settings.hint.choose' }, TO_SECTIONS],
  },
  account: {
    title: 'tvV2.settings.section.account',
    hints: [{ key: 'OK', action: 'tvV2.settings.hint.choose' }, TO_SECTIONS],
  },
  playback: {
    title: 'settings.tv.section.playback',
    hints: [{ key: 'OK', action: 'tvV2.settings.hint.change' }, TO_SECTIONS],
  },
  categories: {
    title: 'settings.hiddenCategories.title',
    hints: [
      { key: 'OK', action: 'tvV2.settings.hint.toggle' },
      { key: '▲', action: 'tvV2.settings.hint.bulk' },
    ],
  },
  discover: {
    title: 'settings.tv.section.discover',
    hints: [{ key: 'OK', action: 'tvV2.settings.hint.try' }],
  },
  help: {
    title: 'tvV2.settings.section.help',
    hints: [{ key: 'OK', action: 'tvV2.settings.hint.open' }, TO_SECTIONS],
  },
};
