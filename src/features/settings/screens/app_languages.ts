import { useTranslation } from 'react-i18next';
import type { Language } from '#core/services/app_language.ts';

/** In display order, each named in its own language. */
export const APP_LANGUAGES: readonly { code: Language; name: string; shortName?: string }[] = [
  { code: 'fr', name: 'Français' },
  { code: 'en', name: 'English' },
  { code: 'pt-PT', name: 'Português (Portugal)', shortName: 'Português' },
  { code: 'pt-BR', name: 'Português (Brasil)' },
  { code: 'es', name: 'Español' },
  { code: 'ar', name: 'العربية' },
];

export function useLanguageName() {
  const { i18n } = useTranslation();
  return APP_LANGUAGES.find(({ code }) => code === i18n.language)?.name ?? 'English';
}
