import { Destinations } from '#core/services/destinations.ts';
import { PlaybackActivity } from '#core/services/playback_activity.ts';
import { TitleLinks } from '#features/catalogue';
import { allPlaces } from '../places.ts';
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
  titleLinks(services) {
    const { title, person, collection } = allPlaces.titleLinks;
    return new TitleLinks({
      ...(title && { title: (link) => title(link, services) }),
      ...(person && { person: (link) => person(link, services) }),
      ...(collection && { collection: (link) => collection(link, services) }),
    });
  },
  playback: () => new PlaybackActivity(),
} satisfies Builders<DestinationServices>;
