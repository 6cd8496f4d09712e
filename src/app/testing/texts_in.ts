import type { Language } from '#core/services/app_language.ts';
import { createTexts } from '../texts.ts';

/** The real texts of a language, for rules that are tested without a screen. */
export async function textsIn(language: Language) {
  const texts = await createTexts();
  await texts.changeLanguage(language);
  return texts.t;
}
