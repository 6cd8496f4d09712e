/*
 * Supplies the short text at the end of a settings row. `ROW_VALUES` maps a page name to a hook,
 * and the row calls the hook found for its name. Most of these hooks read a notifier, so a row
 * follows its value without being told. A result of undefined means that the row shows no value.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { usePlaylists } from '#features/playlists';
import { usePreferences } from '#features/preferences';
import { useNotifier } from '#kit/use_notifier.ts';
import { useSettings } from '../settings_services.ts';
import { useLanguageName } from './app_languages.ts';
import type { SettingsPageName } from './settings_pages.ts';

/** Longer addresses are cut off at the end. */
const LONGEST_EMAIL = 22;
/**
 * Shorter than the limit, to leave room for the ellipsis: an address of 22 characters stays whole,
 * one of 23 becomes 19 characters and "…".
 */
const SHOWN_OF_LONGER = 19;

export function shortEmail(email: string) {
  return email.length > LONGEST_EMAIL ? `${email.slice(0, SHOWN_OF_LONGER)}…` : email;
}

/**
 * Without a session the address is undefined, and the row shows no value.
 */
function useEmail() {
  const { session } = useSettings();
  const email = useNotifier(session, (s) => s.currentSession()?.user.email);
  return email ? shortEmail(email) : undefined;
}

/**
 * An empty list gives undefined, so the row does not show a count of zero.
 */
function usePlaylistCount() {
  const { t } = useTranslation();
  const count = useNotifier(usePlaylists().playlists, (p) => p.playlists.length);
  return count > 0 ? t('settings.value.playlistCount', { count }) : undefined;
}

export const QUALITY_MODE_TITLES = {
  auto: 'settings.qualityAuto',
  ask: 'settings.qualityAsk',
  manual: 'settings.qualityManual',
} as const;

/** The player can change it, too. */
export const useQualityMode = () =>
  useNotifier(useSettings().liveQuality, (quality) => quality.loadLiveQualityMode());

function useQualityModeTitle() {
  const { t } = useTranslation();
  return t(QUALITY_MODE_TITLES[useQualityMode()]);
}

/**
 * The name is undefined until a country is known. `void` keeps the promise from being returned to
 * React, which accepts only a cleanup function from an effect.
 */
function useCountryName() {
  const { countries } = usePreferences();
  useEffect(() => void countries.ensureCountriesLoaded(), [countries]);
  return useNotifier(countries, (store) => store.selectedCountryName);
}

/**
 * A fixed text, yet still a hook, because the translation has to follow the language.
 */
const useAlwaysOn = () => useTranslation().t('settings.value.on');

/** The hooks that read the value shown at the end of a row. */
export const ROW_VALUES: { readonly [Name in SettingsPageName]?: () => string | undefined } = {
  account: useEmail,
  autoRefresh: useAlwaysOn,
  videoQuality: useQualityModeTitle,
  language: useLanguageName,
  tvCountry: useCountryName,
  playlists: usePlaylistCount,
};
