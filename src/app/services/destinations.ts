import { Destinations } from '../../core/services/destinations.ts';
import { PlaybackActivity } from '../../core/services/playback_activity.ts';
import type { Builders } from '../services.ts';

interface DestinationServices {
  readonly destinations: Destinations;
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
  playback: () => new PlaybackActivity(),
} satisfies Builders<DestinationServices>;
