import type { Destinations } from '#core/services/destinations.ts';
import type { AgendaServices } from '#features/agenda';
import type { CatalogueServices, TitleLinks } from '#features/catalogue';
import type { DownloadServices } from '#features/downloads';
import type { LibraryServices } from '#features/library';
import type { MetadataServices } from '#features/metadata';
import type { NotificationServices } from '#features/notifications';
import type { PlaylistServices } from '#features/playlists';
import type { ProfileServices } from '#features/profiles';
import { servicesHook } from '#kit/services_context.ts';

/** The feature has no services of its own. */
export type MeServices = AgendaServices &
  CatalogueServices &
  DownloadServices &
  LibraryServices &
  MetadataServices &
  NotificationServices &
  PlaylistServices &
  ProfileServices & { readonly titleLinks: TitleLinks; readonly destinations: Destinations };
export const useMe = servicesHook<MeServices>();
