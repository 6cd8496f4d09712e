import type { TitleLinks } from '#features/catalogue';
import type { MetadataServices } from '#features/metadata';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';

export const useCollections = servicesHook<
  KitServices & MetadataServices & { readonly titleLinks: TitleLinks }
>();
