import { AppLanguage } from '#core/services/app_language.ts';
import type { Builders } from '../services.ts';

interface LanguageServices {
  readonly appLanguage: AppLanguage;
}
declare module '../services.ts' {
  interface Services extends LanguageServices {}
}

export default {
  appLanguage: ({ platform, cacheManager }) => new AppLanguage(platform, cacheManager),
} satisfies Builders<LanguageServices>;
