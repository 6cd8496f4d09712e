import { openContentLink, openShareLink, openTitleInPlaylist } from '#features/titles';
import type { Places } from '../places.ts';

export default {
  links: {
    share: { open: openShareLink },
    'content/movie': { open: openContentLink },
    'content/series': { open: openContentLink },
  },
  titleLinks: { title: (link, services) => openTitleInPlaylist(services, link) },
} satisfies Places;
