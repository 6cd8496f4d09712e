import { Destinations } from '../../core/services/destinations.ts';
import type { Builders } from '../services.ts';

interface DestinationServices {
  readonly destinations: Destinations;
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
} satisfies Builders<DestinationServices>;
