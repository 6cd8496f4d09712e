import { EngagementEvents } from '../../core/services/engagement_events.ts';
import { PictureInPicture } from '../../features/player/index.ts';
import type { Builders } from '../services.ts';

interface PlayerBuilt {
  readonly engagement: EngagementEvents;
  readonly pictureInPicture: PictureInPicture;
}
declare module '../services.ts' {
  interface Services extends PlayerBuilt {}
}

export default {
  engagement: () => new EngagementEvents(),
  pictureInPicture: () => new PictureInPicture(),
} satisfies Builders<PlayerBuilt>;
