import { Destinations } from '#core/services/destinations.ts';
import { PlaybackActivity } from '#core/services/playback_activity.ts';
import type { TitleLinkKinds, TitleLinks } from '#features/catalogue';
import { lazyOpener } from '#kit/navigation/lazy_page.tsx';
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
    // Loaded late, because the places import every feature. The second tap of a double tap opens nothing.
    const open = lazyOpener(async () => {
      const { allPlaces } = await import('../places.ts');
      return <Name extends keyof TitleLinkKinds>(name: Name, link: TitleLinkKinds[Name]) =>
        allPlaces.titleLinks[name]?.(link, services);
    });
    return {
      async open(name, link) {
        await open(name, link);
      },
    };
  },
  playback: () => new PlaybackActivity(),
} satisfies Builders<DestinationServices>;
