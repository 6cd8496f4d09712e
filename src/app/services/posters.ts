import { ArtworkPrefetcher, type PosterServices } from '#features/posters';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends PosterServices {}
}

export default {
  artworkPrefetcher: ({ titleArtwork, images }) =>
    new ArtworkPrefetcher(titleArtwork, (address, role) => {
      // The boxes of a title page's header.
      if (role === 'logo') images.preload(address, { width: 340, height: 110, fit: 'contain' });
      else images.preload(address, { width: innerWidth, height: (innerWidth * 9) / 16, fit: 'cover' });
    }),
} satisfies Builders<PosterServices>;
