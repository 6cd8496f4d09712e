import { openContentLink, openShareLink } from '#features/titles';
import type { Places } from '../places.ts';

export default {
  links: {
    share: { open: openShareLink },
    'content/movie': { open: openContentLink },
    'content/series': { open: openContentLink },
  },
} satisfies Places;
