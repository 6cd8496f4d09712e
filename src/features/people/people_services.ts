/*
 * Gives the people feature one typed hook for all the services it uses. The session is narrowed to
 * reading the access token, which is null when there is none.
 */
import type { CatalogueServices, TitleLinks } from '#features/catalogue';
import type { LibraryServices } from '#features/library';
import type { MetadataServices } from '#features/metadata';
import type { ImageServices } from '#kit/images/image_services.ts';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';

export const usePeople = servicesHook<
  KitServices &
    ImageServices &
    MetadataServices &
    CatalogueServices &
    LibraryServices & {
      readonly titleLinks: TitleLinks;
      readonly session: { currentAccessToken(): string | null };
    }
>();
