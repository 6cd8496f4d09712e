import type { TitleLinks } from '#core/services/title_links.ts';
import type { MetadataServices } from '#features/metadata';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';

export const useCollections = servicesHook<
  KitServices & MetadataServices & { readonly titleLinks: TitleLinks }
>();
