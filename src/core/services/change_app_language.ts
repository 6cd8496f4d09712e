import type { i18n } from 'i18next';
import type { AppLanguage, Language } from './app_language.ts';

/** Shows all texts in the chosen language, and asks for everything in it from now on. */
export async function changeAppLanguage(
  { texts, appLanguage }: { texts: i18n; appLanguage: AppLanguage },
  language: Language,
) {
  const isKept = appLanguage.choose(language);
  await texts.changeLanguage(language);
  await isKept;
}
