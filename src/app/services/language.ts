import { AppLanguage } from '#core/services/app_language.ts';
import type { Builders } from '../services.ts';

interface LanguageServices {
  readonly appLanguage: AppLanguage;
}
declare module '../services.ts' {
  interface Services extends LanguageServices {}
}

export default {
  appLanguage: ({ platform, cacheManager, lifeCycles }) =>
    new AppLanguage(platform, cacheManager, () => void lifeCycles.reloadForLanguage()),
} satisfies Builders<LanguageServices>;
