import { Destinations } from '#core/services/destinations.ts';
import { PlaybackActivity } from '#core/services/playback_activity.ts';
import type { TitleLinks } from '#features/catalogue';
import type { Builders } from '../services.ts';

interface DestinationServices {
  readonly destinations: Destinations;
  readonly titleLinks: TitleLinks;
  readonly playback: PlaybackActivity;
}
declare module '../services.ts' {
  interface Services extends DestinationServices {}
}

export default {
  destinations({ session }) {
    const destinations = new Destinations();
    session.signOutEvents.listen(() => destinations.forget());
    return destinations;
  },
  titleLinks: (services) => ({
    async open(name, link) {
      // Imported lazily, because the places import every feature.
      const { allPlaces } = await import('../places.ts');
      await allPlaces.titleLinks[name]?.(link, services);
    },
  }),
  playback: () => new PlaybackActivity(),
} satisfies Builders<DestinationServices>;
