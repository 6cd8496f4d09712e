import type { AuthHttpClient } from '#core/net/auth_http_client.ts';
import type { Destinations } from '#core/services/destinations.ts';
import type { InteractionService } from '#core/services/interaction_service.ts';
import type { TitleLinks } from '#features/catalogue';
import { servicesHook } from '#kit/services_context.ts';
import type { ExplorerSnapshot } from './services/explorer_snapshot.ts';
import type { HomeFeedStore } from './stores/home_feed_store.ts';

export interface ExplorerServices {
  readonly explorerFeed: HomeFeedStore;
  readonly explorerSnapshot: ExplorerSnapshot;
}
export const useExplorer = servicesHook<
  ExplorerServices & {
    readonly http: AuthHttpClient;
    readonly titleLinks: TitleLinks;
    readonly interactions: InteractionService;
    readonly destinations: Destinations;
  }
>();
