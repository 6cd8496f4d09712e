import { useTranslation } from 'react-i18next';
import { LANGUAGES, type Language } from '#core/services/app_language.ts';

/** Each language is named in its own words. Narrow buttons show the short name. */
const NAMES: Record<Language, { name: string; shortName?: string }> = {
  fr: { name: 'Français' },
  en: { name: 'English' },
  'pt-PT': { name: 'Português (Portugal)', shortName: 'Português' },
  'pt-BR': { name: 'Português (Brasil)' },
  es: { name: 'Español' },
  ar: { name: 'العربية' },
};

/** In display order. */
export const APP_LANGUAGES = LANGUAGES.map((code) => ({ code, ...NAMES[code] }));

export function useLanguageName() {
  const { i18n } = useTranslation();
  return APP_LANGUAGES.find(({ code }) => code === i18n.language)?.name ?? 'English';
}
