import { AppLanguage } from '#core/services/app_language.ts';
import type { Builders } from '../services.ts';
import { prepareTexts } from '../texts.ts';

interface LanguageServices {
  readonly appLanguage: AppLanguage;
}
declare module '../services.ts' {
  interface Services extends LanguageServices {}
}

export default {
  appLanguage: ({ platform, cacheManager, texts, lifeCycles }) =>
    new AppLanguage({
      platform,
      cache: cacheManager,
      loadTexts: (code) => prepareTexts(texts, code),
      showTexts: (code) => void texts.changeLanguage(code),
      onChanged: () => void lifeCycles.reloadAfter('language'),
    }),
} satisfies Builders<LanguageServices>;
