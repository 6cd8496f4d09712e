/*
 * Shows the chosen country's flag as a button that opens the country list, in a dialog on
 * television and in a sheet elsewhere. The list and the code come from the shared country store,
 * which is asked to load on mount. A choice is saved to that store first, and the parent hears of
 * it after the save has succeeded.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { usePreferences } from '#features/preferences';
import { useKit } from '#kit/kit_services.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { presentTvDialog } from '#kit/tv_dialogs/tv_dialog_frame.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import styles from './country.module.css';
import { CountryFlag, CountrySelectorSheet } from './country_selector_sheet.tsx';

/** Shows the country whose broadcasters the calendar names, and lets the viewer choose another. */
export function CountryFlagButton({ onCountryChanged }: { onCountryChanged: () => void }) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const { countries } = usePreferences();
  const screen = useScreen();
  // The label below reads `selectedCountryName` straight from the store, so it relies on a render,
  // such as those that these two subscriptions cause.
  const list = useNotifier(countries, (store) => store.countries);
  const code = useNotifier(countries, (store) => store.countryCode);
  // `void` drops the promise, since React would take a returned value for a cleanup function.
  useEffect(() => void countries.ensureCountriesLoaded(), [countries]);

  async function selectCountry() {
    const content = <CountrySelectorSheet />;
    const chosen = await (isTvDevice
      ? presentTvDialog<string>(screen, { width: 640, content })
      : showAdaptiveSheet<string>(screen, content, { heightFactor: 0.7, maxWidth: 480 }));
    // The close button passes no code, which ends here without a save. `onCountryChanged` also
    // stays silent when the store answers that the change failed.
    if (chosen && (await countries.setTvCountry(chosen))) onCountryChanged();
  }

  // An empty list counts as not loaded: a spinner replaces the flag and the button has no tap
  // handler.
  const isLoaded = list.length > 0;
  return (
    <PressableSurface
      shape="button"
      showRing={false}
      label={`${t('countrySelector.tvCountry')}: ${countries.selectedCountryName}`}
      onTap={isLoaded ? selectCountry : undefined}
    >
      {(focused) => (
        <span className={styles.button} data-focused={focused || undefined}>
          {isLoaded ? (
            <CountryFlag
              address={list.find((country) => country.code === code)?.flagUrl}
              width={isTvDevice ? 30 : 22}
            />
          ) : (
            <Spinner size={16} stroke={2} />
          )}
          <AppIcon glyph="expand" size="1.2em" />
        </span>
      )}
    </PressableSurface>
  );
}
