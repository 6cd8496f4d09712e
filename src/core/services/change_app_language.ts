import type { i18n } from 'i18next';
import type { AppLanguage, Language } from './app_language.ts';

/** Switches the texts, and all later requests, to the chosen language. */
export async function changeAppLanguage(
  { texts, appLanguage }: { texts: i18n; appLanguage: AppLanguage },
  language: Language,
) {
  const isKept = appLanguage.choose(language);
  await texts.changeLanguage(language);
  await isKept;
}
