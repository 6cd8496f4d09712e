import type { ParseKeysWithoutVariables } from 'i18next';
import type { ComponentType } from 'react';
import type { TvFocusSectionChain } from '#kit/focus/focus_sections.ts';

/** In their order. */
export const TV_SETTINGS_SECTION_NAMES = [
  'playlist',
  'account',
  'playback',
  'categories',
  'discover',
  'help',
] as const;
export type TvSettingsSectionName = (typeof TV_SETTINGS_SECTION_NAMES)[number];

/** What the settings offer the panel of a section. */
export interface TvSettingsHost {
  /** The focus lists of the panel: those it draws belong to it by themselves. */
  chain: TvFocusSectionChain;
  /** Shows another section, with the focus on the first thing in it. */
  openSection: (name: TvSettingsSectionName) => void;
}
export interface TvSettingsSection {
  /** Only its content: the list of sections, scrolling and key hints stand around it. */
  Panel: ComponentType<TvSettingsHost>;
}
/** Those that stand; the others stay out. */
export type TvSettingsSections = { readonly [Name in TvSettingsSectionName]?: TvSettingsSection };

interface SectionLook {
  title: ParseKeysWithoutVariables;
  /** What the keys do there: the text on the key, or the text that says it, and the action. */
  hints: readonly { key: '◀' | '▲' | 'OK' | 'OK held'; action: ParseKeysWithoutVariables }[];
}
const TO_SECTIONS = { key: '◀', action: 'tvV2.settings.hint.sections' } as const;
export const TV_SETTINGS_SECTION_LOOKS: Record<TvSettingsSectionName, SectionLook> = {
  playlist: {
    title: 'settings.tv.section.playlist',
    hints: [
      { key: 'OK', action: 'tvV2.settings.hint.usePlaylist' },
      { key: 'OK held', action: 'tvV2.settings.hint.manage' },
    ],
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
