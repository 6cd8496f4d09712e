import { openCollectionLink } from '#features/collections';
import type { Places } from '../places.ts';

export default {
  titleLinks: { collection: (link, services) => openCollectionLink(services, link) },
} satisfies Places;
