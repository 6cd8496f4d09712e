import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { useNotifier } from '../../../ui/kit/use_notifier.ts';
import { useSettings } from '../settings_services.ts';

/** Of the chosen country; it loads the names, and again for another language. */
export function useCountryName() {
  const { countries } = useSettings();
  const { language } = useTranslation().i18n;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the provider reads the language itself
  useEffect(() => void countries.ensureCountriesLoaded(), [countries, language]);
  return useNotifier(countries, (c) => c.selectedCountryName);
}
