import type { InteractionService } from '#core/services/interaction_service.ts';
import type { CatalogueServices, TitleLinks } from '#features/catalogue';
import type { LauncherServices } from '#features/launcher';
import type { LibraryServices } from '#features/library';
import type { MetadataServices } from '#features/metadata';
import type { MeasuredQualities } from '#features/player';
import type { PlaylistStore } from '#features/playlists';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';

/** What the title pages read. The feature has no services of its own. */
export interface TitlesServices
  extends CatalogueServices,
    KitServices,
    LauncherServices,
    LibraryServices,
    MetadataServices {
  readonly titleLinks: TitleLinks;
  readonly interactions: InteractionService;
  readonly environment: KitServices['environment'] & { readonly webSiteUrl: string | null };
  readonly playlists: PlaylistStore;
  readonly measuredQualities: MeasuredQualities;
}
export const useTitles = servicesHook<TitlesServices>();
