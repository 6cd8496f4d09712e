import type { BackendClient } from '#core/net/backend_client.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import type { InteractionService } from '#core/services/interaction_service.ts';
import type { CatalogueServices, TitleLinks } from '#features/catalogue';
import type { MetadataServices } from '#features/metadata';
import type { ImageServices } from '#kit/images/image_services.ts';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';

export interface MoodContext
  extends Pick<CatalogueServices, 'films' | 'series' | 'catalogueMatcher'>,
    Pick<MetadataServices, 'artworkUrls' | 'shownTitles'>,
    Pick<ImageServices, 'images'>,
    Pick<KitServices, 'device'> {
  readonly http: BackendClient;
  readonly interactions: InteractionService;
  readonly featureUsage: FeatureUsageTracker;
  readonly titleLinks: TitleLinks;
}
export const useMood = servicesHook<MoodContext>();
