import type { BackendClient } from '#core/net/backend_client.ts';
import type { Destinations } from '#core/services/destinations.ts';
import type { InteractionService } from '#core/services/interaction_service.ts';
import type { BrowseServices } from '#features/browse';
import type { TitleLinks } from '#features/catalogue';
import type { ScreenContext } from '#kit/screen_context.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { HomeSnapshot } from './services/home_snapshot.ts';
import type { HomeFeedStore } from './stores/home_feed_store.ts';

export interface HomeServices {
  readonly homeFeed: HomeFeedStore;
  readonly homeSnapshot: HomeSnapshot;
  /** Opens the television's whole watch-later list. */
  readonly openWatchLater: (screen: ScreenContext) => void;
}
export const useHome = servicesHook<
  HomeServices &
    Pick<BrowseServices, 'titleRows'> & {
      readonly http: BackendClient;
      readonly titleLinks: TitleLinks;
      readonly interactions: InteractionService;
      readonly destinations: Destinations;
    }
>();
