import { type LiveServices, LiveView } from '#features/live';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends LiveServices {}
}

export default {
  liveView: (services) => new LiveView(services),
} satisfies Builders<LiveServices>;
