import type { SessionStore } from '#core/auth/session_store.ts';
import type { AppLanguage } from '#core/services/app_language.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import type { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import type { HiddenCategoryKind } from '#features/catalogue';
import type { PushPrePermission } from '#features/notifications';
import type { LiveQuality } from '#features/player';
import { servicesHook } from '#kit/services_context.ts';
import type { Platform } from '#platform/platform.ts';

export interface SettingsServices {
  /** What the television's panels remember until the application ends. */
  readonly tvSettingsMemory: { categoryKind: HiddenCategoryKind };
}

/** The services that the settings screens read. */
interface SettingsScreenServices extends SettingsServices {
  readonly platform: Platform;
  readonly environment: Readonly<
    Record<'storeUrl' | 'communityUrl' | 'supportEmail' | 'webSiteUrl', string | null>
  >;
  readonly featureUsage: FeatureUsageTracker;
  readonly cacheManager: CacheManager;
  readonly catalogueFolder: CatalogueFolder;
  readonly session: SessionStore;
  readonly appLanguage: AppLanguage;
  readonly liveQuality: LiveQuality;
  readonly pushPermission: PushPrePermission;
}
export const useSettings = servicesHook<SettingsScreenServices>();
